#include "battle/agents/enemies/ShootingEnemy.h"

#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"
#include "framework/IContext.h"
#include "settings/attacks/ProjectileAttackActionSetting.h"
#include "settings/gameplay/GameplayCommonSetting.h"

namespace Corvane {

using eng::Vec3;

void ShootingEnemy::OnNewInstance(const EnemySettingId& enemyId, IContext& context)
{
    m_ProjectileManager = context.Services().Require<ProjectileManager>();
    EnemyBase::OnNewInstance(enemyId, context);
}

float ShootingEnemy::ItemPower(const AttackActionSettingId& action, const AttributeSettingId& figure)
{
    return static_cast<float>(AttackActionAgent().GetItemAttributePower(action, figure));
}

void ShootingEnemy::Shoot()
{
    const AttackActionSettingId& action = EnemySetting().AttackActionId;
    AttackActionInfo* attack = AttackActionAgent().CreateAttackInfo(action);
    if (!attack)
        return;
    const float height = Field().GetNormalShootingPlanePosition().y;
    const auto atHeight = [height](Vec3 point) { return Vec3(point.x, height, point.z); };
    const Vec3 from = atHeight(AttackPosition());
    const Vec3 wall(from.x, height, Wall().DestinationForEnemies().z);
    const Vec3 to = FakeTarget ? atHeight(FakeTarget->GetPosition()) : wall;

    const AttackActionSetupAttributes& figures = Common().GetActionAttributes(action);
    ProjectileSetup setup;
    setup.Owner = AttackOwner::Enemy;
    setup.Position = from;
    setup.Rotation = eng::look(to - from);
    setup.TargetPosition = setup.PredicateTargetHitPosition = to;
    setup.Speed = ItemPower(action, figures.ProjectileSpeedAttributeId);
    setup.Size = ItemPower(action, figures.ProjectileSizeAttributeId);
    setup.AttackRadiusMax = m_DistanceToAttack;
    Effects().Spawn(attack->Action->MuzzleFlashParticle, from, setup.Rotation);
    m_ProjectileManager->Spawn(*attack, setup);
}

std::span<eng::Collider* const> ShootingEnemy::FindEnemies(float radius)
{
    const int found = eng::Colliders::current().overlapSphere(
        GetPosition(), radius, Common().TargetingLayers.m_EnemyTargetingLayer, m_Found);
    return std::span(m_Found).first(static_cast<size_t>(found));
}

} // namespace Corvane
