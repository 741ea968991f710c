#pragma once

#include "inventory/InventoryItem.h"

namespace Corvane {

class UserInventory;

/// For a player whose services haven't started yet. A token stands for the card that it unlocks. None for
/// what the settings don't have.
ItemPointer GiveStartingItem(UserInventory& items, const InventoryItemCreateData& item);
/// Whether the player has at least one.
bool OwnsStartingItem(const UserInventory& items, const InventoryItemCreateData& item);

} // namespace Corvane
