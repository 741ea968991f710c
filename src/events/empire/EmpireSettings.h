#pragma once

#include "abilities/AbilityIds.h"
#include "battle/BattleIds.h"
#include "castle/CastleIds.h"
#include "engine/base/Maths.h"
#include "events/eventery/EventeryEventSetting.h"
#include "inventory/RewardInfo.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// What the land is like round a place of the map.
ENUMERATION(EmpireEventTag, Clouded = 1, Green = 2, Swamps = 4, Desert = 8, Snow = 16, Lava = 32, Watter = 64,
    Castle = 128)

ENUMERATION(EEmpireEventStageType, Default, Boss, Bonus, Difficult)

/// Something that one has once: who has it already gets the other.
struct EmpireSpecialReward {
    DESCRIBED(EmpireSpecialReward)
    FIELD(InventoryItemCreateData, Item);
    FIELD(InventoryItemCreateData, RewardIfAlreadyHas);
};

/// One rung of a ladder.
struct EmpireStageSettings {
    DESCRIBED(EmpireStageSettings)
    FIELD(EEmpireEventStageType, StageType) = EEmpireEventStageType::Default;
    FIELD(ItemList, StageRewards);
    FIELD(std::vector<EmpireSpecialReward>, SpecialRewards);
    FIELD(RollTableSettingId, RollTableId); // none: nothing is left to chance
    FIELD(EnemySettingId, m_BossId); // of a boss stage
    FIELD(int, m_BossSpawnInWave) = 10; // from 0
    FIELD(eng::Int2, m_BossSpawnPos) { 0 }; // on the spawn grid
    FIELD(float, m_BossSpawnDelay) = 0; // seconds after the wave's begin
};

/// A place of the empire that needs help for some time: a ladder of battles on its own ground.
class EmpireEventSetting final : public EventeryEventSetting {
    DESCRIBED(EmpireEventSetting, EventeryEventSetting)
public:
    FIELD(std::vector<EmpireStageSettings>, m_StageSettings);
    FIELD(CastleSettingId, m_LocationId); // its stages, one after the other
    FIELD(eng::AssetAddress, m_Camp); // who stands on the map there
    FIELD(eng::AssetAddress, m_Scene); // what the player finds there
    FIELD(RaritySettingId, m_RaritySettingId); // its colour, and how much it grows with the player
    FIELD(std::vector<EmpireEventTag>, m_PreferredTags); // where on the map it would like to be
    FIELD(int, m_StartingPowerLevel) = 0; // of the first stage, and of the last
    FIELD(int, m_EndingPowerLevel) = 0;
    FIELD(bool, m_SingleTimeEvent) = false; // comes once in a game
    FIELD(ItemSettingsID, m_EntranceCurrency);
    FIELD(eng::Int2, m_MinMaxEntranceCost) { 0 }; // of the first stage, and of the last

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
    bool EndsForGood() const override { return m_SingleTimeEvent; }
    ItemList GetTopRewards() const override; // of the last stage, and what is won but once

    int GetStageCount() const { return static_cast<int>(m_StageSettings.size()); }
    const EmpireStageSettings& GetStage(int stage) const; // an empty one beyond the ladder
    InventoryItemCreateData GetEntranceCost(int stage) const;
};

struct EmpireEventRarityDifficulty {
    DESCRIBED(EmpireEventRarityDifficulty)
    FIELD(Corvane::RaritySettingId, RaritySettingId);
    FIELD(float, Multiplier) = 1;
};

/// A place of the map. Its id is its index there.
struct SimpleEventPointOfInterest {
    DESCRIBED(SimpleEventPointOfInterest)
    FIELD(std::vector<EmpireEventTag>, Tags);
    FIELD(EventeryEventSettingId, ReservedFor); // until that event is over for good; none: for all
};

/// What all places of the empire share.
class EmpireEventsCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(EmpireEventsCommonSetting, SettingObject)
public:
    FIELD(ScenerySettingId, m_MainScenery); // with one of its places
    FIELD(std::vector<SimpleEventPointOfInterest>, PointsOfInterest);
    FIELD(ShopProductSettingsId, m_ReviveShopProduct); // its prices begin anew with each battle
    /// How much of the power that players have beyond the first stage its enemies get too.
    FIELD(std::vector<EmpireEventRarityDifficulty>, m_DifficultySettings);
    FIELD(eng::TimeSpan, m_MaxSingleEventTime) = eng::TimeSpan::ofDays(14); // for those that come once

    float GetDifficultyMultiplier(const RaritySettingId& rarity) const;
};

} // namespace Corvane
