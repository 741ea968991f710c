#pragma once

#include "events/RepeatingPeriod.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// How the opponents on a board win. Pairs are a range, or the ends of a line.
struct OpponentSettings {
    DESCRIBED(OpponentSettings)
    FIELD(int, OpponentCount) = 20;
    FIELD(eng::Vec2, MinMaxOpponentActivityMultiplier) { 0.3f, 1.6f };
    FIELD(eng::Vec2, MinMaxOpponentMotivationMultiplier) { 0.5f, 1.2f };
    FIELD(eng::Vec2, PlayerWorseBetterMotivationMultiplier) {
        0.75f,
        1.25f
    }; // far ahead of the player, behind him
    FIELD(int, PlayerScoreMaxDiff) = 300; // what counts as far
    FIELD(eng::Vec2, PositionMotivationMultiplier) { 1.5f, 0.3f }; // in the first place, in the last
    FIELD(float, BaseSecondsForWin) = 3600; // at the start of the period
    FIELD(float, DecayRate) = 0.7f; // wins get rarer towards its end
};

struct LeaderboardPlacementRewards {
    DESCRIBED(LeaderboardPlacementRewards)
    FIELD(ItemList, Rewards);
};

/// A race of some days against opponents who live on this device.
class LeaderboardSetting final : public SettingObject {
    DESCRIBED(LeaderboardSetting, SettingObject)
public:
    FIELD(LocalizedTermId, LeaderboardName);
    FIELD(std::vector<LeaderboardPlacementRewards>, m_PlacementRewards); // the first place's first
    FIELD(ItemList, m_OtherRewards); // of all places below
    FIELD(RepeatingPeriod, Periods);
    FIELD(OpponentSettings, Opponents);
    FIELD(int, TrophiesPerWin) = 10; // of opponents, until the player wins: then they get what he gets
    FIELD(InventorySource, m_InventorySource);

    ItemList GetRewards(int place) const // from 1
    {
        const auto index = static_cast<size_t>(place - 1);
        return index < m_PlacementRewards.size() ? m_PlacementRewards[index].Rewards : m_OtherRewards;
    }
};
using LeaderboardSettingId = SettingsID<LeaderboardSetting>;

class LeaderboardsSettingCollection final : public SettingsCollection<LeaderboardSetting> {
    DESCRIBED(LeaderboardsSettingCollection, SettingsCollection<LeaderboardSetting>)
};

/// What all boards share.
class LeaderboardSettingCommon final : public SettingObject, public ILocatorSettings {
    DESCRIBED(LeaderboardSettingCommon, SettingObject)
public:
    FIELD(std::vector<std::string>, Names); // of opponents
};

} // namespace Corvane
