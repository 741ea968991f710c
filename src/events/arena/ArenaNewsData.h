#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/DateTime.h"
#include "engine/types/Described.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What the arena has to tell. The first stands for all of them.
ENUMERATION(ArenaNews, Any, Promotion, DayEnd, SeasonEnd, BoardEnd, SeasonStart)

/// What the dialog about a promotion, a day, a season or a board tells. What it brought is the player's
/// already.
struct ArenaNewsData final : Locatable {
    std::string Title, Text;
    eng::AssetAddress Picture;
    eng::AssetAddress Frame; // makes a portrait of the picture; empty: it's none
    eng::DateTime Until; // UTC; the smallest: nothing is counted down to
    ItemList Rewards;
};

} // namespace Corvane
