#pragma once

#include "abilities/AbilityIds.h"
#include "device/DeviceIds.h"
#include "engine/assets/AssetRef.h"
#include "engine/render/Palette.h"
#include "events/RepeatingPeriod.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

struct LeagueTier {
    DESCRIBED(LeagueTier)
    FIELD(int, MinScore) = 0;
    FIELD(ItemList, SeasonalRewards); // for who is here when a season ends
    FIELD(ChestSettingId, TierCompleteChest); // for who gets here; may be none
    FIELD(float, DifficultyMultiplier) = 1; // of battles
};

struct LeaderboardLeague {
    DESCRIBED(LeaderboardLeague)
    FIELD(eng::AssetAddress, Icon);
    FIELD(LocalizedTermId, LeagueName);
    FIELD(eng::Hue, Hue) = "gold"; // of the palette
    FIELD(std::vector<LeagueTier>, Tiers); // the lowest first
    FIELD(int, ScoreNextSeason) = -1; // with which its players begin; -1: with what they have
};

/// The ladder that trophies lead up, and its seasons. A rank counts the tiers of all leagues from 0.
class LeagueSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(LeagueSetting, SettingObject)
public:
    FIELD(LocalizedTermId, LeagueDescription);
    FIELD(std::vector<LeaderboardLeague>, m_Leagues); // the lowest first
    FIELD(RepeatingPeriod, Seasons);
    FIELD(NotificationSettingId, m_SeasonEndNotification); // may be none
    FIELD(InventorySource, m_InventorySource);

    struct Place {
        const LeaderboardLeague* League = nullptr; // none in an empty ladder
        const LeagueTier* Tier = nullptr;
        int TierIndex = 0, Rank = 0;

        std::string GetName() const; // "Gold League II": the highest tier is I
    };
    Place GetPlace(int score) const; // below all tiers: the first
    Place GetPlaceOfRank(int rank) const;
    /// The first one that needs more than this score; none at the top.
    Place GetNextPlace(int score) const;
    int GetTierCount() const;
};

class LeaguesSettingCollection final : public SettingsCollection<LeagueSetting> {
    DESCRIBED(LeaguesSettingCollection, SettingsCollection<LeagueSetting>)
};

} // namespace Corvane
