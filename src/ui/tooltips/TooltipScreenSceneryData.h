#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/ui/Rectangle.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What a tooltip tells, and beside what. It shows as much of it as there is.
struct TooltipScreenSceneryData : Locatable {
    static TooltipScreenSceneryData Of(const InventoryItemCreateData& item)
    {
        TooltipScreenSceneryData told;
        told.Item = item;
        return told;
    }

    std::string Title, Text;
    eng::AssetAddress Icon;
    InventoryItemCreateData Item; // tells its name, what it is for and, for a chest, what can be in it
    ItemList Rewards;
    eng::Handle<eng::Rectangle> Anchor; // what the player has touched
};

} // namespace Corvane
