#pragma once

#include "engine/ui/Rectangle.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What a tooltip tells, and beside what. It shows as much of it as there is.
struct TooltipScreenSceneryData : Locatable {
    std::string Title, Text;
    InventoryItemCreateData Item; // tells its name, what it is for and, for a chest, what can be in it
    ItemList Rewards;
    eng::Handle<eng::Rectangle> Anchor; // what the player has touched
};

} // namespace Corvane
