/*
 * Keeps the list of enemies who attack the trap in step with who stands in it. Hold lets go those
 * who left and sets the newcomers on the trap; DeSpawn frees the rest.
 */
#include "battle/agents/units/BlockingTrap.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

void BlockingTrap::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    TrapBase::Spawn(spawnIndex, place, owner);
    m_HitEnemies.clear();
    if (m_EnemyMoveZOnSpawn == 0)
        return;
    for (EnemyBase* enemy : FindInVolume()) {
        enemy->MoveAgent(GetPosition() + eng::Vec3(0, 0, m_EnemyMoveZOnSpawn));
        // Noted as already seen, so that Hold doesn't take those who were just moved for
        // newcomers.
        m_HitEnemies.push_back(enemy->GetSpawnIndex());
    }
}

void BlockingTrap::DeSpawn()
{
    // The list is emptied before anyone is told, so the loop runs over its own copy.
    for (const eng::Handle<EnemyBase>& enemy : std::exchange(m_RegisteredEnemies, {}))
        if (enemy)
            enemy->ClearTrapToAttack(*this);
    TrapBase::DeSpawn();
}

TrapBase::Enemies BlockingTrap::Hold(Enemies inside)
{
    std::erase_if(m_RegisteredEnemies, [&](const eng::Handle<EnemyBase>& enemy) {
        const bool isHere = enemy && std::ranges::find(inside, enemy.get()) != inside.end();
        if (enemy && !isHere)
            enemy->ClearTrapToAttack(*this);
        return !isHere;
    });
    const Enemies arrived = TakeArrived(inside, m_HitEnemies);
    for (EnemyBase* enemy : arrived) {
        enemy->BeginAttackTrap(*this);
        CountHeld(*enemy);
        m_RegisteredEnemies.emplace_back(enemy);
    }
    return arrived;
}

void BlockingTrap::UpdateAttributes()
{
    TrapBase::UpdateAttributes();
    // Taken before the reset, since what is missing stays missing: 70 of 100 becomes 120 of 150,
    // not 150.
    const int64_t missing = GetMaxHealth() - GetCurrentHealth();
    AttributeAgent& attributes = AttackActionAgent().GetAttributeAgent();
    attributes.Reset();
    attributes.SetResourceValue(
        Common().HealthResourceGroupId, std::max<int64_t>(GetMaxHealth() - missing, 0));
}

} // namespace Corvane
