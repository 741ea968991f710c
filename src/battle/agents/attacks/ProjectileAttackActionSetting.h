#pragma once

#include "battle/agents/attacks/AttackActionSetting.h"
#include "battle/agents/attacks/AttackActionSetupAttributes.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "cards/CardIds.h"
#include "device/DeviceIds.h"

namespace Corvane {

ENUMERATION(TargetingModuleType, AutomaticFindEnemyByCast, ManualOnPosition, ManualByDirection,
    ManualByRandomDirection)
ENUMERATION(TargetCastingType, Circle, Box)
ENUMERATION(TargetSelectingType, Near, Far, Random, Crowd)
ENUMERATION(TargetingOrigin, TargetingOrigin, CastleCenter)
ENUMERATION(ProjectileSpawnPosition, FireOrigin, TargetOrigin)
ENUMERATION(ProjectileCastingBy, Direction, Position, Row, DirectionRow)
ENUMERATION(ShootingPlane, Normal, Ground, FirePosition)

/// What the projectile looks like when that character shoots.
struct CharacterProjectileOverride {
    DESCRIBED(CharacterProjectileOverride)
    FIELD(CharacterSettingId, CharacterId);
    FIELD(eng::AssetAddress, Visual);
    FIELD(eng::AssetAddress, LowVisual); // for slow devices; may be none
};

class ProjectileAttackActionSetting final : public AttackActionSetting {
    DESCRIBED(ProjectileAttackActionSetting, AttackActionSetting)
public:
    FIELD(bool, m_HasAttributesOverride) = false; // of its own, instead of those of all attacks
    FIELD(AttackActionSetupAttributes, Attributes); // which of them give its figures
    FIELD(EnemySettingId, SpawnEnemy); // that comes out where the projectile lands
    FIELD(eng::AssetAddress, Visual);
    FIELD(eng::AssetAddress, LowVisual); // for slow devices; may be none
    FIELD(std::vector<CharacterProjectileOverride>, m_CharacterProjectileOverrides);
    FIELD(ParticleSettingId, HitEnvironment);
    FIELD(ParticleSettingId, EndOfLife);
    FIELD(ParticleSettingId, HitEnemy);
    FIELD(ParticleSettingId, MuzzleFlashParticle);
    FIELD(AudioActionSettingsId, AttackSound);
    FIELD(AudioActionSettingsId, MoveSound);
    FIELD(AudioActionSettingsId, HitSound); // enemies' arrows: ArcherHitAudio in Gameplay/Common
    FIELD(FeelActionSettingsId, EndOfLifeFeelActionId);
    FIELD(FeelActionSettingsId, HitFeelActionId);
    FIELD(int, CacheAllocationCount) = 0; // projectiles made before the battle
    FIELD(bool, KeepSameTarget) = true;
    FIELD(TargetingModuleType, TargetModuleType) = TargetingModuleType::AutomaticFindEnemyByCast;
    FIELD(Corvane::TargetCastingType, TargetCastingType) = Corvane::TargetCastingType::Circle;
    FIELD(Corvane::TargetSelectingType, TargetSelectingType) = Corvane::TargetSelectingType::Near;
    FIELD(Corvane::TargetingOrigin, TargetingOrigin) = Corvane::TargetingOrigin::TargetingOrigin;
    FIELD(Corvane::ProjectileSpawnPosition, ProjectileSpawnPosition)
        = Corvane::ProjectileSpawnPosition::FireOrigin;
    FIELD(ProjectileCastingBy, ProjectileCastBy) = ProjectileCastingBy::Direction;
    FIELD(eng::Vec2, DirectionRowData) { 1, 0.3f };
    FIELD(Corvane::ShootingPlane, ShootingPlane) = Corvane::ShootingPlane::Normal;
    FIELD(bool, UseProjectileOffset) = true;
    FIELD(eng::Vec2, MultipleProjectilesAngleSpan) { 10, 10 }; // degrees
    FIELD(bool, SkipCenterProjectile) = false;
    FIELD(float, ProjectileSpeedDispersion) = 0; // share of the speed by which it may be more or less
    FIELD(bool, UseCooldownAfterHitCount) = false;
    FIELD(TargetGroundLevelType, GroundLevelType) = TargetGroundLevelType::All; // whom it may choose
    FIELD(bool, KeepFirstTargetPositionForFireAgain) = false;
    FIELD(float, KillSubAttackChance) = 1;
};

} // namespace Corvane
