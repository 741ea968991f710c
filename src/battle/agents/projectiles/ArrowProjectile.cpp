#include "battle/agents/projectiles/ArrowProjectile.h"

#include "battle/agents/IEnemyTarget.h"
#include "engine/collision/Collider.h"
#include "settings/attacks/ProjectileAttackActionSetting.h"

namespace Corvane {

void ArrowProjectile::MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time)
{
    object().setPosition(oldPosition + oldForward * (m_Setup.Speed * time));
}

void ArrowProjectile::TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time)
{
    eng::Hit hit;
    if (!eng::Colliders::current().ray(
            {oldPosition, oldForward}, m_Setup.Speed * time, EnemyHitLayerMask(), {&hit, 1}))
        return;
    auto* target = eng::as<IDamageable>(hit.collider->owner());
    if (!target)
        return;
    target->TakeDamage(GetAttack(), hit.point);
    object().setPosition(hit.point);
    Effects().Play(Setting().HitSound);
    Effects().Feel(Setting().HitFeelActionId);
    EndOfLife(EndEffect::Shown, hit.point);
}

} // namespace Corvane
