#pragma once

#include "inventory/InventoryIds.h"
#include "inventory/RaritySetting.h"

namespace Corvane {

/// A rarity of items, and its place among the others.
class GameRaritySetting final : public RaritySetting {
    DESCRIBED(GameRaritySetting, RaritySetting)
public:
    FIELD(int, RarityScore) = 0; // for the score of gear
    FIELD(RaritySettingId, NextRarityId); // the next better one; none for the best

    /// Whether the given rarity is this one or better.
    bool IsRarityBetter(const RaritySettingId& rarity) const;
};

class RaritySettingCollection final : public SettingsCollection<RaritySetting> {
    DESCRIBED(RaritySettingCollection, SettingsCollection<RaritySetting>)
};

} // namespace Corvane
