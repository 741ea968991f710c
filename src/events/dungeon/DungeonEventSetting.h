#pragma once

#include "abilities/AbilityIds.h"
#include "battle/BattleIds.h"
#include "castle/CastleIds.h"
#include "castle/campaign/StageSetting.h"
#include "events/eventery/EventeryEventSetting.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

struct AttributeMultiplierEntry {
    DESCRIBED(AttributeMultiplierEntry)
    FIELD(AttributeSettingId, m_AttributeId);
    FIELD(double, m_Multiplier) = 1;
};

/// A floor with a say in how easy it may become: never more than the campaign's stage so many before the last
/// one that the player has won.
class StageSecondDungeonSetting final : public StageSetting {
    DESCRIBED(StageSecondDungeonSetting, StageSetting)
public:
    static constexpr int UsualFloorOffset = 20;
    FIELD(int, m_FloorOffset) = UsualFloorOffset;
    FIELD(std::vector<AttributeMultiplierEntry>, m_AttributeMultipliers); // of that stage's attributes

    double GetMultiplierForAttribute(const AttributeSettingId& attribute) const;
};

/// How strong a dungeon's enemies become by the player's own power.
struct DungeonPowerCalculator {
    DESCRIBED(DungeonPowerCalculator)
    FIELD(int, m_Version) = 1; // with another one it is calculated anew, also in a dungeon that is open
    FIELD(int64_t, m_MinimumPlayerPower) = 0;
    FIELD(double, m_PlayerPowerMultiplier) = 1;

    /// 1: their attributes are doubled.
    float CalculateDungeonPower(int64_t playerPower) const
    {
        const auto power = static_cast<double>(std::max(playerPower, m_MinimumPlayerPower));
        return static_cast<float>(m_PlayerPowerMultiplier * power / 100);
    }
};

/// A dungeon that players climb, some floors in each run.
class DungeonEventSetting final : public EventeryEventSetting {
    DESCRIBED(DungeonEventSetting, EventeryEventSetting)
public:
    FIELD(LocalizedTermId, Description); // its rules
    FIELD(CastleSettingId, LocationId); // its stages are the floors; after the last one they come again
    FIELD(int, m_SessionFloors) = 3; // of one run
    FIELD(bool, m_AlwaysStartFromFirstFloor) = false;
    FIELD(InventoryItemCreateData, Ticket); // what a run costs
    FIELD(int, m_BaseTicketCurrencyAmount) = 5; // that a day begins with; VIP passes may add to it
    FIELD(InventoryItemCreateData, OtherCost); // of a run, beside the ticket; none: nothing
    FIELD(std::shared_ptr<Condition>,
        PlayCondition); // of runs, while the event is open to look at; may be none
    FIELD(DungeonPowerCalculator, m_DungeonPowerCalculator);

    // --- what a run pays; each table may be none
    FIELD(RollTableSettingId, m_FloorProgressRewardTableId); // for each floor; a lost one gives its share
    FIELD(RollTableSettingId, m_FloorDefeatedRewardTableId); // for each floor that was never won before
    FIELD(RollTableSettingId, m_CompletedRewardTableId); // for all floors of the run
    FIELD(RollTableSettingId, m_BossKilledRewardTableId);

    // --- who waits on the last floors of a run
    FIELD(std::vector<EnemySettingId>, m_BossList); // by turns; none: there is no boss
    FIELD(int, m_BossSpawnOnFloor) = 3; // of the run, from 1; and on those after it
    FIELD(int, m_BossSpawnInWave) = 10; // from 1
    FIELD(eng::Int2, m_BossSpawnPos) { 0 }; // a square of the grid
    FIELD(float, m_BossSpawnDelay) = 0; // seconds after that wave has begun

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
    ItemList GetTopRewards() const override; // of a new floor, and of a whole run

    ItemList GetPrice() const; // of a run
    const StageSettingId& GetStage(int floorIndex) const;
    /// None without bosses. Floors count from 0.
    EnemySettingId GetBoss(int floorIndex) const;
};

} // namespace Corvane
