#pragma once

#include "inventory/InventoryIds.h"
#include "inventory/RaritySetting.h"

namespace Corvane {

/// A rarity with the frames and backgrounds of its cards and items.
class GameRaritySetting final : public RaritySetting {
    DESCRIBED(GameRaritySetting, RaritySetting)
public:
    FIELD(eng::AssetAddress, Frame);
    FIELD(eng::AssetAddress, Banner);
    FIELD(int, RarityScore) = 0; // for the score of gear
    FIELD(RaritySettingId, NextRarityId); // the next better one; none for the best

    /// Whether the given rarity is this one or better.
    bool IsRarityBetter(const RaritySettingId& rarity) const;
};

class RaritySettingCollection final : public SettingsCollection<RaritySetting> {
    DESCRIBED(RaritySettingCollection, SettingsCollection<RaritySetting>)
};

} // namespace Corvane
