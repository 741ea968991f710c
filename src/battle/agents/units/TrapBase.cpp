/*
 * Finds enemies by their colliders, sorts out those already known, hits them and counts down a
 * trap's life. Each search fills m_CollidersPool, then Living fills m_Enemies, and the span handed
 * out looks into that array: use it up before the next search, RunDown's included. TakeNew and
 * TakeArrived shorten such a span in place, and Hit takes what remains.
 */
#include "battle/agents/units/TrapBase.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "engine/collision/Colliders.h"

namespace Corvane {

namespace {

constexpr float LongestWait = 60; // seconds: whoever stays away mustn't be lured for ever

} // namespace

void TrapBase::Initialize(const UnitInventoryItem& card, IContext& context)
{
    UnitBase::Initialize(card, context);
    if (m_Collider)
        m_Collider->setEnabled(false);
}

void TrapBase::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    // Before the base's Spawn, which gets to UpdateAttributes by way of BeginCooldown: starting
    // from zero, the whole life time is added there. Zeroed afterwards, the trap would have no
    // time left.
    m_LifeTime = m_KillTimer = 0;
    m_Patience = LongestWait;
    UnitBase::Spawn(spawnIndex, place, owner);
}

void TrapBase::ResetUnit()
{
    m_Patience = LongestWait; // the next floor begins empty
    UnitBase::ResetUnit();
}

void TrapBase::UpdateAttributes()
{
    UnitBase::UpdateAttributes();
    const auto lifeTime
        = static_cast<float>(AttackActionAgent().GetAgentAttributePower(Common().LifeTimeAttributeId));
    // Only the difference is added: with 4 seconds left of 10, a rise to 15 leaves 9, and an
    // unchanged life time changes nothing.
    m_KillTimer += lifeTime - std::exchange(m_LifeTime, lifeTime); // cards let it live on at once
}

bool TrapBase::RunDown(float time)
{
    constexpr float Near = 5;
    // One clock runs at a time. With nobody within 5 units the patience goes down; while someone
    // is near, or once the patience is used up, the life does. After MeetEnemies it waits no more
    // until Spawn or ResetUnit.
    float& left = m_Patience > 0 && FindAround(Near).empty() ? m_Patience : m_KillTimer;
    left -= time;
    return m_KillTimer < 0;
}

// --- whom it finds

TrapBase::Enemies TrapBase::FindInVolume(size_t most)
{
    return Living(eng::Colliders::current().overlap(
        *m_Collider, Common().TargetingLayers.m_EnemyOnlyHitLayer, std::span(m_CollidersPool).first(most)));
}

TrapBase::Enemies TrapBase::FindAround(float radius)
{
    constexpr eng::Vec3 Height(0, 5, 0);
    return Living(eng::Colliders::current().overlapCapsule(GetPosition() - Height, GetPosition() + Height,
        radius, Common().TargetingLayers.m_EnemyOnlyHitLayer, m_CollidersPool));
}

TrapBase::Enemies TrapBase::Living(int found)
{
    size_t count = 0;
    for (const eng::Collider* collider : std::span(m_CollidersPool).first(static_cast<size_t>(found)))
        if (auto* enemy = eng::as<EnemyBase>(collider->owner()); enemy && !enemy->IsDeadOrInCache())
            m_Enemies[count++] = enemy;
    return Enemies(m_Enemies).first(count);
}

TrapBase::Enemies TrapBase::TakeNew(Enemies enemies, std::vector<int>& knownSpawnIndices)
{
    // Writing never overtakes reading, so the span can be packed in place. With 7 known, finds of
    // 7, 9, 9 give a single 9: it is known by the time its second collider comes.
    size_t count = 0;
    for (EnemyBase* enemy : enemies) {
        if (std::ranges::find(knownSpawnIndices, enemy->GetSpawnIndex()) != knownSpawnIndices.end())
            continue;
        knownSpawnIndices.push_back(enemy->GetSpawnIndex());
        enemies[count++] = enemy;
    }
    return enemies.first(count);
}

TrapBase::Enemies TrapBase::TakeArrived(Enemies inside, std::vector<int>& knownSpawnIndices)
{
    // Forget first: TakeNew overwrites the front of `inside`, and this needs the whole list.
    std::erase_if(knownSpawnIndices, [&](int spawnIndex) {
        return std::ranges::find(inside, spawnIndex, &EnemyBase::GetSpawnIndex) == inside.end();
    });
    return TakeNew(inside, knownSpawnIndices);
}

// --- what it does to them

void TrapBase::Hit(Enemies enemies, const AttackActionSettingId& action)
{
    AttackActionInfo* attack = enemies.empty() ? nullptr : AttackActionAgent().CreateAttackInfo(action);
    if (!attack)
        return;
    // One attack info serves them all, aimed anew at each, and goes back after the last.
    for (EnemyBase* enemy : enemies) {
        const eng::Vec3 position = enemy->GetPosition();
        attack->AttackMetaData.Position = position;
        attack->AttackMetaData.Direction = eng::normalise(position - GetPosition());
        enemy->HitBy(*attack);
        Effects().Spawn(attack->Action->HitEnemy, position);
    }
    AttackActionAgent().ReturnAttackInfo(*attack);
    ShowAttack();
}

void TrapBase::PlayAttackEffects(const AttackActionSettingId& action) const
{
    if (const AttackActionItem* item = AttackActionAgent().GetActionItem(action))
        Effects().Play(item->Setting.AttackSound, GetPosition());
    ShowPulse(action);
}

void TrapBase::ShowPulse(const AttackActionSettingId& action) const
{
    if (const AttackActionItem* item = AttackActionAgent().GetActionItem(action))
        Effects().Spawn(item->Setting.MuzzleFlashParticle, GetPosition());
}

void TrapBase::CountHeld(const EnemyBase& enemy) const
{
    enemy.HinderedBy(UnitSetting().GetGuid(), UnitSetting().GetGuid());
}

void TrapBase::Play(const AnimationSettingId& animation)
{
    if (m_AnimatorController)
        m_AnimatorController->Play(animation);
}

void TrapBase::Kill()
{
    // A second call would restart the animation and the wait for the pool.
    if (!IsActive())
        return;
    UnitBase::Kill();
    Play(m_DestroyAnimation);
    if (m_DestroyTime > 0)
        ReturnToCache(m_DestroyTime);
}

} // namespace Corvane
