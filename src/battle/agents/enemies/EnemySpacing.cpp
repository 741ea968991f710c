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
    constexpr int LookEvery = 6; // frames: whom they meet changes slowly, and to find out takes long
    constexpr float LongestStep = 0.2f / LookEvery; // seconds; longer ones would throw them to and fro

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
    m_Discs.clear();
    for (const eng::Handle<EnemyBase>& handle : enemies) {
        EnemyBase* enemy = handle.get();
        if (!enemy || enemy->IsDeadOrInCache())
            continue;
        const eng::Vec3 seen = enemy->GetPosition() + enemy->Aside();
        const float radius = enemy->BodyRadius();
        m_Discs.push_back({seen.x - radius, {seen.x, seen.z}, radius, m_Bodies.size(),
            enemy->EnemySetting().GroundLevel == TargetGroundLevelType::Flying,
            enemy->GetSpawnIndex() % 2 == 0});
        m_Bodies.push_back({handle});
    }
    // A crowd stands in a row at the wall, so only the few beside it can meet a body.
    std::ranges::sort(m_Discs, {}, &Disc::Left);
    for (auto one = m_Discs.begin(); one != m_Discs.end(); ++one) {
        const float right = one->Place.x + one->Radius;
        for (auto other = one + 1; other != m_Discs.end() && other->Left < right; ++other) {
            const float room = one->Radius + other->Radius;
            const Vec2 way = other->Place - one->Place;
            if (glm::dot(way, way) < room * room && one->Flies == other->Flies)
                PushApart(*one, *other);
        }
        m_Bodies[one->Body].Push = one->Push; // all others have pushed it
    }
}

/// Without branches, as chance decides who stands behind whom: a crowd has thousands of such pairs.
void EnemySpacing::PushApart(Disc& one, Disc& other)
{
    constexpr float Sideways = 0.8f, Back = 0.3f;
    const float apart = other.Place.y - one.Place.y;
    const bool isBehind = (apart > 0) | ((apart == 0) & (other.Body > one.Body));
    const bool isSecond = isBehind ? other.IsSecond : one.IsSecond;
    const float sign = isBehind ? 1.f : -1.f;
    const Vec2 way = (other.Place - one.Place) * sign; // to the one behind
    // Sideways, as who steps back is hidden; but a row would only grow longer, so every second one does too.
    const bool isRight = (way.x > 0) | ((way.x == 0) & isSecond);
    const Vec2 direction( // never 0: it goes sideways
        way.x + (isRight ? Sideways : -Sideways), way.y / 2 + (isSecond ? Back : -Back));
    const float room = one.Radius + other.Radius;
    const Vec2 push = direction * (sign * (room - glm::length(way)) / (room * glm::length(direction)));
    one.Push -= push * other.Radius;
    other.Push += push * one.Radius;
}

} // namespace Corvane
