/*
 * Works out the way of a shot and launches it for the enemies that fight from afar. WayToWall
 * gives both ends and Shoot takes them, so a subclass may choose its target without changing how
 * the shot is made.
 */
#include "battle/agents/enemies/ShootingEnemy.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"

namespace Corvane {

using eng::Vec3;

ShootingEnemy::Way ShootingEnemy::WayToWall(Decoys decoys) const
{
    const float height = Field().GetNormalShootingPlanePosition().y;
    const Vec3 from = AttackPosition();
    // Keeping its own x makes the shot go straight ahead. The 0 doesn't matter, as the height is
    // replaced below.
    const Vec3 to
        = FakeTarget && decoys == Decoys::Heed ? FakeTarget->GetPosition() : Vec3(from.x, 0, DestinationZ());
    // Both ends get the same height, so the way is level wherever the attack point is.
    return {{from.x, height, from.z}, {to.x, height, to.z}};
}

ProjectileBase* ShootingEnemy::Shoot(const Way& way)
{
    const AttackActionItem* action = AttackActionAgent().GetActionItem(EnemySetting().AttackActionId);
    if (!action)
        return nullptr;
    Effects().Spawn(action->Setting.MuzzleFlashParticle, way.From, eng::look(way.To - way.From));
    AttackData attack;
    attack.ProtectedSpawnIndex = GetSpawnIndex();
    // The true attack point, while the way starts above or below it at the shooting height.
    attack.Muzzle = AttackPosition();
    return AttackActionAgent().Attacks().Launch(
        EnemySetting().AttackActionId, attack, {way.From, way.To - way.From, way.To, way.To});
}

void ShootingEnemy::ShowShotInHand(bool isShown)
{
    if (m_Model)
        m_Model->showJoint(m_Model->joint("hold"), isShown);
}

} // namespace Corvane
