#pragma once

#include "settings/SettingsID.h"

/// References to settings of other features, for headers that only hold them: resolving one needs the header
/// of its class.
namespace Corvane {

#define SETTING_ID(Class, Id)                                                                                \
    class Class;                                                                                             \
    using Id = SettingsID<Class>;

SETTING_ID(IItemSettings, ItemSettingsID)
SETTING_ID(RaritySetting, RaritySettingId)
SETTING_ID(ChestSetting, ChestSettingId)
SETTING_ID(BaseUnitSetting, UnitSettingId)
SETTING_ID(CharacterSetting, CharacterSettingId)
SETTING_ID(GemSetting, GemSettingId)
SETTING_ID(EquipmentSetting, EquipmentSettingId)
SETTING_ID(BonusAbilitySetting, BonusAbilitySettingId)
SETTING_ID(PlayerIconSetting, PlayerIconSettingId)
SETTING_ID(ShopProductSettings, ShopProductSettingsId)
SETTING_ID(SpecialOfferSetting, SpecialOfferSettingID)
SETTING_ID(AdvertisementActionSetting, AdvertisementActionSettingId)
SETTING_ID(OfferWallActionSetting, OfferWallActionSettingId)

SETTING_ID(AttributeSettings, AttributeSettingId)
SETTING_ID(BuffSetting, BuffSettingId)
SETTING_ID(RollTableSetting, RollTableSettingId)
SETTING_ID(AttackActionSetting, AttackActionSettingId)
SETTING_ID(AttackFeatureSetting, AttackFeatureSettingId)
SETTING_ID(GameplayBehaviourSetting, GameplayBehaviourSettingId)
SETTING_ID(BaseEnemySetting, EnemySettingId)
SETTING_ID(ElementSetting, ElementSettingId)

SETTING_ID(StageSetting, StageSettingId)
SETTING_ID(SpawnSetting, SpawnSettingId)
SETTING_ID(CastleSetting, CastleSettingId)
SETTING_ID(StoryActSetting, StoryActSettingId)
SETTING_ID(CastleSkinSetting, CastleSkinSettingsId)
SETTING_ID(CastleSkillSetting, CastleSkillSettingId)
SETTING_ID(WallSkinSetting, WallSkinSettingsId)
SETTING_ID(WallSkillSetting, WallSkillSettingId)

SETTING_ID(SceneSetting, SceneSettingId)
SETTING_ID(ScenerySetting, ScenerySettingId)
SETTING_ID(ScreenSetting, ScreenSettingID)
SETTING_ID(FlyOverSetting, FlyOverSettingId)
SETTING_ID(AnimationSetting, AnimationSettingId)
SETTING_ID(ParticleSetting, ParticleSettingId)
SETTING_ID(FeelActionSetting, FeelActionSettingsId)
SETTING_ID(NotificationSetting, NotificationSettingId)
SETTING_ID(NewNotificationSetting, NewNotificationSettingID)
SETTING_ID(TutorialSetting, TutorialSettingId)
SETTING_ID(EventeryEventSetting, EventeryEventSettingId)
SETTING_ID(FeatureUnlockSetting, FeatureUnlockSettingId)

#undef SETTING_ID

} // namespace Corvane
