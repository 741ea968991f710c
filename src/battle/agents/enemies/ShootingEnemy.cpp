#include "battle/agents/enemies/ShootingEnemy.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

void ShootingEnemy::OnNewInstance(const EnemySettingId& enemyId, IContext& context)
{
    m_ProjectileManager = context.Services().Require<ProjectileManager>();
    EnemyBase::OnNewInstance(enemyId, context);
}

ShootingEnemy::Aim ShootingEnemy::AimAtWall(Decoys decoys) const
{
    const float height = Field().GetNormalShootingPlanePosition().y;
    const Vec3 from = AttackPosition();
    const Vec3 to
        = FakeTarget && decoys == Decoys::Heed ? FakeTarget->GetPosition() : Vec3(from.x, 0, DestinationZ());
    return {{from.x, height, from.z}, {to.x, height, to.z}};
}

ProjectileBase* ShootingEnemy::Shoot(const Aim& aim)
{
    const AttackActionSettingId& action = EnemySetting().AttackActionId;
    AttackActionInfo* attack = AttackActionAgent().CreateAttackInfo(action);
    if (!attack)
        return nullptr;
    const AttackActionSetupAttributes& figures = Common().GetActionAttributes(action);
    ProjectileSetup setup;
    setup.Owner = AttackOwner::Enemy;
    setup.Position = aim.From;
    setup.Rotation = eng::look(aim.To - aim.From);
    setup.TargetPosition = setup.PredicateTargetHitPosition = aim.To;
    setup.Speed = ItemPower(action, figures.ProjectileSpeedAttributeId);
    setup.Size = ItemPower(action, figures.ProjectileSizeAttributeId);
    setup.AttackRadiusMax = m_DistanceToAttack;
    setup.HitCount = eng::nearestInt(ItemPower(action, figures.HitCountAttributeId));
    setup.HitInterval = ItemPower(action, figures.HitIntervalAttributeId);
    setup.ProtectedSpawnIndex = GetSpawnIndex();
    Effects().Spawn(attack->Action->MuzzleFlashParticle, aim.From, setup.Rotation);
    Effects().Play(attack->Action->AttackSound);
    return m_ProjectileManager->Spawn(*attack, setup);
}

void ShootingEnemy::ShowShotInHand(bool isShown)
{
    if (m_Model)
        m_Model->showJoint(m_Model->joint("hold"), isShown);
}

} // namespace Corvane
