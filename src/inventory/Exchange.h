#pragma once

#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"

#include <optional>

namespace Corvane {

class IContext;

/// Takes a price and gives goods for it, in one step: whatever fails in between, nobody pays for nothing or
/// gets something for nothing. None when the player has too little, or when the goods are broken.
std::optional<RewardInfo> Exchange(
    IContext& context, const ItemList& price, const ItemList& goods, const InventorySource& source);

} // namespace Corvane
