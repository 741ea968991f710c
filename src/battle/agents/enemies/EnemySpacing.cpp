#include "battle/agents/enemies/EnemySpacing.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/EnemyBase.h"

#include <algorithm>

namespace Corvane {

using eng::Vec2;

void EnemySpacing::Update(std::span<const eng::Handle<EnemyBase>> enemies, float time)
{
    constexpr float Speed = 3; // shares of an overlap that they give way in a second
    constexpr float Return = 0.4f; // shares of their way back, once there is room
    constexpr float Farthest = 0.9f; // units from their place: what hits them must look like a hit
    constexpr float Least = 0.0005f; // who moves less rests: to place a body takes long
    constexpr float LongestStep = 0.05f; // seconds; longer ones would throw them to and fro
    constexpr int LookEvery = 4; // frames: whom they meet changes slowly, and to find out takes long

    if (m_Frame++ % LookEvery == 0)
        FindPushes(enemies);
    const float step = std::min(2 * time, LongestStep);
    for (size_t i = m_Frame % 2; i < m_Bodies.size(); i += 2) { // each moves in every other frame
        const Body& body = m_Bodies[i];
        EnemyBase* enemy = body.Enemy.get();
        if (!enemy || enemy->IsDeadOrInCache())
            continue;
        const Vec2 before(enemy->Aside().x, enemy->Aside().z);
        Vec2 aside = before + (body.Push * Speed - before * Return) * step;
        if (const float length = glm::length(aside); length > Farthest)
            aside *= Farthest / length;
        if (glm::distance(aside, before) > Least)
            enemy->StepAside({aside.x, 0, aside.y});
    }
}

void EnemySpacing::FindPushes(std::span<const eng::Handle<EnemyBase>> enemies)
{
    m_Bodies.clear();
    float largest = 0;
    for (const eng::Handle<EnemyBase>& enemy : enemies) {
        if (!enemy || enemy->IsDeadOrInCache())
            continue;
        const eng::Vec3 seen = enemy->GetPosition() + enemy->Aside();
        m_Bodies.push_back({enemy, {seen.x, seen.z}, enemy->BodyRadius(),
            enemy->EnemySetting().GroundLevel == TargetGroundLevelType::Flying,
            enemy->GetSpawnIndex() % 2 == 0});
        largest = std::max(largest, enemy->BodyRadius());
    }
    std::ranges::sort(m_Bodies, {}, [](const Body& body) { return body.Place.y; });
    for (size_t i = 0; i < m_Bodies.size(); ++i)
        for (size_t j = i + 1; j < m_Bodies.size(); ++j) {
            if (m_Bodies[j].Place.y - m_Bodies[i].Place.y >= m_Bodies[i].Radius + largest)
                break; // as all behind it
            PushApart(m_Bodies[i], m_Bodies[j]);
        }
}

void EnemySpacing::PushApart(Body& one, Body& other)
{
    const float room = one.Radius + other.Radius;
    const Vec2 way = other.Place - one.Place;
    if (std::abs(way.x) >= room || std::abs(way.y) >= room)
        return;
    const float distance = glm::length(way);
    if (distance >= room || one.Flies != other.Flies)
        return;
    // Sideways, as who steps back is hidden; but a row would only grow longer, so every second one does too.
    constexpr float Sideways = 0.8f, Back = 0.3f;
    const bool isRight = way.x == 0 ? other.IsSecond : way.x > 0;
    const Vec2 direction(
        way.x + (isRight ? Sideways : -Sideways), way.y / 2 + (other.IsSecond ? Back : -Back));
    const Vec2 push = direction * ((room - distance) / glm::length(direction)); // never 0: it goes sideways
    one.Push -= push * (other.Radius / room);
    other.Push += push * (one.Radius / room);
}

} // namespace Corvane
