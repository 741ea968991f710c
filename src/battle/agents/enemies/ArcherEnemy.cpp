/*
 * Runs a shooting enemy that draws first and shoots later. Attack only shows the arrow and starts
 * m_ShotTimer; OnUpdateInternal counts it down and makes the shot when it runs out. Until
 * OnReachedAttackDistance ends the search, the same update also looks ahead for others of its type
 * and lengthens the attack distance for each.
 */
#include "battle/agents/enemies/ArcherEnemy.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "engine/collision/Colliders.h"

#include <typeinfo>

namespace Corvane {

void ArcherEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    ShootingEnemy::Spawn(worldPosition, owner, spawnIndex);
    m_LookingForAnotherArcher = true;
    m_Frame = 0;
    m_ShotTimer = 0;
    ShowShotInHand(false);
}

void ArcherEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    AddRangedStates(states, *this,
        {.InitialCooldown = Common().EnemyCooldownAfterReachedPosition,
            .CooldownTimeAttributeValue = CooldownPower(),
            .CooldownOffsetRange = m_CooldownOffsetRange});
}

void ArcherEnemy::OnUpdateInternal(float time)
{
    constexpr int LookEvery = 4; // frames: they walk slowly
    // The old value of m_Frame is tested, so it looks in frames 0, 4, 8 and so on.
    if (m_LookingForAnotherArcher && m_Frame++ % LookEvery == 0)
        LookForAnotherArcher();
    if (m_ShotTimer <= 0)
        return;
    m_ShotTimer -= time;
    if (m_ShotTimer > 0)
        return;
    ShowShotInHand(false);
    const Way way = WayToWall();
    const float speed = AttackActionAgent().GetFigures(EnemySetting().AttackActionId).Speed;
    // Shoot is asked first, so a speed of 0 still shoots and only skips the division. 20 units at
    // speed 10 report 2 seconds.
    if (Shoot(way) && speed > 0)
        OnProjectileSpawned(glm::distance(way.From, way.To) / speed);
}

void ArcherEnemy::LookForAnotherArcher()
{
    std::array<eng::Hit, 10> hits;
    const eng::Ray ahead{GetPosition() + eng::Vec3(0, 0.5f, 0), GetForward()};
    const int found
        = eng::Colliders::current().ray(ahead, 50, Common().TargetingLayers.m_EnemyTargetingLayer, hits);
    int archers = 0;
    for (int i = 0; i < found; ++i) {
        const auto* enemy = eng::as<EnemyBase>(hits[static_cast<size_t>(i)].collider->owner());
        archers += enemy && enemy != this && typeid(*enemy) == typeid(*this);
    }
    // Built anew from the setting each time, so repeated looks don't add up: 10 with two archers
    // ahead at 1.5 each gives 13.
    m_DistanceToAttack = EnemySetting().DistanceToAttack + m_StoppingDistance * static_cast<float>(archers);
}

void ArcherEnemy::Attack()
{
    if (m_ShotTimer > 0)
        return; // the last arrow is still on the string
    m_ShotTimer = m_WhenHideArrow;
    ShowShotInHand(true);
    Effects().Play(Common().ArcherShotAudio, GetPosition());
}

void ArcherEnemy::OnDead()
{
    m_ShotTimer = 0;
    ShootingEnemy::OnDead();
}

} // namespace Corvane
