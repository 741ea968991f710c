#pragma once

#include "battle/BattleIds.h"
#include "battle/agents/attacks/AttackActionSetupAttributes.h"
#include "device/DeviceIds.h"
#include "engine/assets/AssetRef.h"
#include "engine/base/Values.h"
#include "framework/Condition.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/GuidReference.h"
#include "ui/UiIds.h"

namespace Corvane {

struct AttrPerElement {
    DESCRIBED(AttrPerElement)
    FIELD(ElementSettingId, Element);
    FIELD(AttributeSettingId, Attr);
};

/// The layers on which the colliders of a battle lie. Templates call them by these names.
ENUMERATION(BattleLayer, Enemies = 8, // who walks to the wall
    Flammable = 9, // what the player's shots hit beside enemies
    Defence = 10, // the wall, and traps that block the way
    Environment = 11) // what stops or reflects shots
constexpr eng::LayerMask MaskOf(std::initializer_list<BattleLayer> layers)
{
    eng::LayerMask mask;
    for (const BattleLayer layer : layers)
        mask.bits |= eng::LayerMask::of(static_cast<int>(layer)).bits;
    return mask;
}

/// Which colliders each kind of search and shot sees.
struct TargetingLayers {
    DESCRIBED(TargetingLayers)
    FIELD(eng::LayerMask, m_EnemyTargetingLayer) = MaskOf({BattleLayer::Enemies});
    FIELD(eng::LayerMask, m_EnemyOnlyHitLayer) = MaskOf({BattleLayer::Enemies});
    FIELD(eng::LayerMask, m_EnemyAllHitLayer) = MaskOf({BattleLayer::Enemies, BattleLayer::Flammable});
    FIELD(eng::LayerMask, m_PlayerHitLayer) = MaskOf({BattleLayer::Defence});
    FIELD(eng::LayerMask, m_EnvironmentLayer) = MaskOf({BattleLayer::Environment});
};

ENUMERATION(UnitRangeAutoShowMode, Never, Always, Count)

/// The constants of battle. Those of the jeweller, of gems and of screens stand in their own settings.
class GameplayCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GameplayCommonSetting, SettingObject)
public:
    FIELD(AttributeGroupId, PlayerGroupId);
    FIELD(ResourceGroupId, HealthResourceGroupId);
    FIELD(ResourceGroupId, DefenseResourceGroupId); // spent before health

    FIELD(AttributeSettingId, CooldownAttributeId);
    FIELD(std::vector<AttrPerElement>, CooldownPerElement);
    FIELD(std::vector<AttrPerElement>, AttackPerElement);
    FIELD(AttributeSettingId, TargetingBonusAttributeId);
    FIELD(AttributeSettingId, TargetPositionOffsetAttributeId);
    FIELD(AttributeSettingId, MoveSpeedAttributeId);
    FIELD(AttributeSettingId, MaxMoveSpeedMultiplierAttributeId);
    FIELD(AttributeSettingId, RuntimeMoveSpeedMultiplierAttr);
    FIELD(AttributeSettingId, EnemyAttackMoveSpeedAttributeId);
    FIELD(AttributeSettingId, ProjectileBreakerAttributeId);
    FIELD(AttributeSettingId, AgentFirstHitsDefenseAttr);
    FIELD(AttributeSettingId, TrapBlockSizeAttributeId);
    FIELD(AttributeSettingId, UnitAreaSizeAttributeId);
    FIELD(AttributeSettingId, PlayerAttackAttributeId);
    FIELD(AttributeSettingId, EnemyAttackAttributeId);
    FIELD(AttributeSettingId, EnemyHealthAttributeId);
    FIELD(AttributeSettingId, DodgeAttackAttributeId);
    FIELD(AttributeSettingId, ManualDamageAttributeId); // what shots gain that the player aims; a share
    FIELD(AttributeSettingId, LifeTimeAttributeId);
    FIELD(AttackActionSetupAttributes, ActionAttributes); // of attacks without their own
    FIELD(Corvane::TargetingLayers, TargetingLayers);

    FIELD(float, ReviveSpawnCooldown) = 10; // seconds, as all times here
    FIELD(float, HeroCooldownAfterSpawn) = 0.3f;
    FIELD(float, EnemyCooldownAfterReachedPosition) = 0.3f;
    FIELD(float, EnemyInitialCooldownDefendedBase) = 0;

    FIELD(eng::Vec2, Uncleared) = { 1, 1.5f }; // the game speeds on a stage that isn't cleared yet
    FIELD(eng::Vec2, Cleared) = { 1, 2 };
    FIELD(eng::Vec2, GameSpeedMultiplier) = { 1, 1 }; // of everything, and of runs beside that
    FIELD(std::shared_ptr<Condition>, m_ABTestSpeedCondition); // none: never
    FIELD(float, m_ABTestMinSpeed) = 1.2f; // while it holds; players still read the other one

    FIELD(float, HitColorAnimationTime) = 2;
    FIELD(eng::Colour, HitColor) = { 1, 0, 0, 1 };
    FIELD(eng::Vec2, TargetingCooldownHandicap) = { 5, 5 };
    FIELD(eng::Vec2, DeathCooldownHandicap) = { 5, 5 };
    FIELD(eng::Vec2, DefenseNearTargetingBonus) = { 5, 5 };

    FIELD(eng::AssetAddress, CoinVisual);
    FIELD(int, CoinVisualCacheCount) = 0;
    FIELD(FeelActionSettingsId, WallStageDestruction);
    FIELD(AudioActionSettingsId, DefendedBaseBreakAudio);
    FIELD(AudioActionSettingsId, DefendedBaseDestroyedAudio);
    FIELD(AudioActionSettingsId, BossIncomingAudio);
    FIELD(AudioActionSettingsId, ArcherHitAudio);
    FIELD(AudioActionSettingsId, ArcherShotAudio);
    FIELD(AnimationSettingId, CheerAnimation); // of those on the wall, when the battle is won
    FIELD(AnimationSettingId, FallAnimation); // when they have lost their wall
    FIELD(AttackActionSettingId, CastleReviveAttack);
    FIELD(UnitRangeAutoShowMode, UnitRangeAutoShow) = UnitRangeAutoShowMode::Never;
    FIELD(ScenerySettingId, PauseScenery);
    FIELD(std::shared_ptr<Condition>, ManualFireActivationCondition);
    FIELD(LocalizedTermId, m_ClearStageForSpeedUnlock); // {0}: the fastest until then

    /// For no element, or one without an attribute of its own, the common one.
    const AttributeSettingId& GetCooldownAttrByElement(const ElementSettingId& element) const;
    /// Empty for an element without one.
    AttributeSettingId GetAttackAttrByElement(const ElementSettingId& element) const;
    ElementSettingId GetElementByAttackAttrId(const eng::Guid& attribute) const;
    const AttackActionSetupAttributes& GetActionAttributes(const AttackActionSettingId& attack) const;
    eng::Vec2 GetGameSpeeds(bool cleared) const { return cleared ? Cleared : Uncleared; }
};

} // namespace Corvane
