#pragma once

#include "abilities/AbilityIds.h"
#include "cards/CardIds.h"
#include "castle/CastleIds.h"
#include "events/eventery/EventeryEventSetting.h"
#include "events/leagues/LeaderboardSetting.h"

namespace Corvane {

/// What the day pays for so many battles, won or lost.
struct WinCountReward {
    DESCRIBED(WinCountReward)
    FIELD(int, WinCount) = 0;
    FIELD(InventoryItemCreateData, Reward);
};

/// What all kinds of arena battles share.
class ArenaSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(ArenaSettings, SettingObject)
public:
    FIELD(EventeryGroupSettingId, m_EventeryGroupSettingId); // its events, and when it opens
    FIELD(std::vector<WinCountReward>, WinCountRewards); // of a day, the first one first
    FIELD(std::unique_ptr<Condition>, DailyEventTimeCondition); // the player's day; none: it ends at midnight
    FIELD(InventoryItemCreateData, Ticket); // what a battle costs
    FIELD(int, BaseTicketCapacity) = 5; // that come by themselves; VIP passes may add to it
    FIELD(eng::TimeSpan, ArenaTicketRechargeTime) = eng::TimeSpan::ofHours(1); // for each
    FIELD(LeaderboardSettingId, m_LeaderboardSettingId);
};

/// What players get for a battle at one rank.
struct ArenaRankSetting {
    DESCRIBED(ArenaRankSetting)
    FIELD(int, WinTrophies) = 0;
    FIELD(RollTableSettingId, Rewards); // a lost battle gives its share
};

/// The elements that may fight in one week.
struct PossibleElements {
    DESCRIBED(PossibleElements)
    FIELD(std::vector<ElementSettingId>, Elements);
};

/// One kind of arena battles.
class ArenaEventSetting final : public EventeryEventSetting {
    DESCRIBED(ArenaEventSetting, EventeryEventSetting)
public:
    FIELD(CastleSettingId, m_LocationId); // its stages, one after the other
    FIELD(std::vector<ArenaRankSetting>, Ranks); // by rank; further ones are like the last
    FIELD(bool, HasLineUp) = true; // chance brings the heroes and the weapon to start with; else the player's
    FIELD(std::vector<int>, m_WavesIncludingRollTable) { 2, 4, 6, 8 }; // that begin with a choice of cards
    FIELD(std::vector<PossibleElements>, m_WeeklyElements); // in turn; none: all elements
    FIELD(std::vector<float>, SecondsPerWave); // the battle's time grows by them; none: there is no limit

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
    ItemList GetTopRewards() const override; // of a day
    const ArenaRankSetting& GetRank(int rank) const;
};

} // namespace Corvane
