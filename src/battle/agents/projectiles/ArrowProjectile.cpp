#include "battle/agents/projectiles/ArrowProjectile.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "engine/collision/Collider.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

constexpr float Reach = 0.5f; // world units that it looks ahead; by design it flies no farther in one frame

} // namespace

void ArrowProjectile::InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context)
{
    ProjectileBase::InitializeOnNewInstance(setting, context);
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
}

/// The battlements hide where it hits: one sees it fly to the upper edge of what it will meet.
void ArrowProjectile::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    constexpr float Far = 100, BelowEdge = 0.4f; // world units
    ProjectileBase::InitializeOnSpawn(attack, setup);
    eng::Hit hit;
    if (!eng::Colliders::current().ray(
            {setup.Position, object().forward()}, Far, EnemyHitLayerMask(), {&hit, 1}))
        return;
    const float edge = hit.collider->closestPoint(hit.point + eng::Vec3(0, Far, 0)).y;
    m_Setup.Glide.Length = hit.distance;
    m_Setup.Glide.End.y = edge - BelowEdge - hit.point.y;
}

void ArrowProjectile::MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time)
{
    object().setPosition(oldPosition + oldForward * std::min(m_Setup.Speed * time, Reach));
}

void ArrowProjectile::TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float)
{
    eng::Hit hit;
    if (!eng::Colliders::current().ray({oldPosition, oldForward}, Reach, EnemyHitLayerMask(), {&hit, 1}))
        return;
    auto* target = eng::as<IDamageable>(hit.collider->owner());
    if (!target)
        return;
    target->TakeDamage(GetAttack(), hit.point);
    object().setPosition(hit.point);
    Effects().Play(m_GameplayCommonSetting->ArcherHitAudio, hit.point);
    Effects().Feel(Setting().HitFeelActionId);
    EndOfLife(EndEffect::Shown, hit.point + m_Setup.Glide.At(m_TraveledDistance));
}

} // namespace Corvane
