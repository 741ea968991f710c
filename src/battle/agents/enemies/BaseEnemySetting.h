#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "battle/BattleIds.h"
#include "device/DeviceIds.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

ENUMERATION(EnemyClass, None, Basic, Big, Boss, Shield)
ENUMERATION(EnemyBestiaryClass, None, Basic, Elite, Boss)
ENUMERATION(EnemyRace, None, Orc, Undead, DarkElf)
ENUMERATION(TargetGroundLevelType, Ground = 1, Flying = 2, All = 3)

/// What is seen when a hit of one element kills.
struct DeathEffectSetup {
    DESCRIBED(DeathEffectSetup)
    FIELD(ElementSettingId, ElementId);
    FIELD(ParticleSettingId, ParticleId);
    FIELD(int, AnimElementId) = 0;
    FIELD(int, AnimVariants) = 1;
    FIELD(FeelActionSettingsId, FeelActionId); // none: that of its other deaths
    FIELD(float, FeelActionStartDelay) = 0; // seconds
};

struct EnemySettingDiedEvent {
    DESCRIBED(EnemySettingDiedEvent)
    FIELD(int, BattleCoins) = 0;
    FIELD(EnemySettingId, EnemyToSpawn);
    FIELD(int, EnemyCount) = 0;
};

struct EnemySettingSpawningOtherEnemiesEvent {
    DESCRIBED(EnemySettingSpawningOtherEnemiesEvent)
    FIELD(EnemySettingId, EnemyToSpawn);
    FIELD(int, EnemyCount) = 0;
    FIELD(int, EnemyCountForRoll) = 0; // how many of them count towards the choice of cards
    FIELD(float, SpawnRadius) = 0;
    FIELD(float, SpawnCooldown) = 0; // seconds
};

/// What some kinds do beside walking and striking.
ENUMERATION(EnemyDeed, Dodges, LeapsBack, Vanishes, Returns, Explodes, BringsOthers,
    Breaks, // a shield, or an egg from which nobody has hatched
    Helps, HelpsNobody, Carries, OrbAppears, OrbFires, OrbBursts)

/// What is seen and heard of it.
struct DeedEffect {
    DESCRIBED(DeedEffect)
    FIELD(EnemyDeed, Deed) = EnemyDeed::Dodges;
    FIELD(ParticleSettingId, ParticleId);
    FIELD(AudioActionSettingsId, SoundId);
};

/// An animation of the enemy's animator, and how fast it runs.
struct EnemyAnimation {
    DESCRIBED(EnemyAnimation)
    FIELD(AnimationSettingId, Animation);
    FIELD(float, Speed) = 1;
};

/// One kind of enemy.
class BaseEnemySetting : public SettingObject {
    DESCRIBED(BaseEnemySetting, SettingObject)
public:
    FIELD(LocalizedTermId, EnemyName);
    FIELD(LocalizedTermId, EnemyDescription); // who it is
    FIELD(LocalizedTermId, EnemyAdvice); // how to beat it
    FIELD(eng::AssetAddress, Template);
    FIELD(eng::AssetAddress, MainIcon);
    FIELD(EnemyClass, Class) = EnemyClass::Basic;
    FIELD(EnemyBestiaryClass, BestiaryClass) = EnemyBestiaryClass::None;
    FIELD(EnemyRace, Race) = EnemyRace::None;
    FIELD(bool, HideInUI) = false;
    FIELD(float, DistanceToAttack) = 1;
    FIELD(float, DistanceToLostShield) = 3.5f;
    FIELD(TargetGroundLevelType, GroundLevel) = TargetGroundLevelType::Ground;
    FIELD(AttackActionSettingId, AttackActionId);
    FIELD(AttackActionSettingId, HealAttackActionId);
    FIELD(AttackActionSettingId, Attack2ActionId);
    FIELD(int, AllocateCount) = 20; // made before the battle
    FIELD(float, SpawnDelay) = 0; // seconds between the announcement of a boss and its coming
    FIELD(ParticleSettingId, ParticleSpawnedId);
    FIELD(ParticleSettingId, ParticleDeadId);
    FIELD(std::vector<DeedEffect>, DeedEffects);
    FIELD(std::vector<DeathEffectSetup>, DeathEffectsByElement);
    FIELD(FeelActionSettingsId, OnSpawnFeelActionId);
    FIELD(FeelActionSettingsId, OnDeathFeelActionId);
    FIELD(float, OnDeathFeelActionDelay) = 0;
    FIELD(EnemySettingDiedEvent, DiedEvent);
    FIELD(EnemySettingSpawningOtherEnemiesEvent, SpawningOtherEnemiesEvent);
    FIELD(EnemyAnimation, IdleAnimation);
    FIELD(EnemyAnimation, WalkAnimation);
    FIELD(EnemyAnimation, AttackAnimation);
    FIELD(EnemyAnimation, DeathAnimation);
    FIELD(EnemyAnimation, ChargeAnimation);
    FIELD(int, DeathVariants) = 0;
    FIELD(int, AttackVariants) = 0;
    FIELD(AttributeAgentSetting, AttributeData);

    /// All that it can do; some may be empty.
    std::array<AttackActionSettingId, 3> GetAttacks() const
    {
        return {AttackActionId, HealAttackActionId, Attack2ActionId};
    }
};

class EnemySetting final : public BaseEnemySetting {
    DESCRIBED(EnemySetting, BaseEnemySetting)
};

class EnemySettingCollection final : public SettingsCollection<BaseEnemySetting> {
    DESCRIBED(EnemySettingCollection, SettingsCollection<BaseEnemySetting>)
};

} // namespace Corvane
