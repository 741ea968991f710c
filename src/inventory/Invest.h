#pragma once

#include "ads/IAnalyticGameService.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"

#include <functional>

namespace Corvane {

class IContext;

/// What analytics hears of something that has risen.
struct Upgraded {
    UpgradeType Type;
    std::string Name;
    int Level = 0;
};

/// Pays for what rises by it: a level, a tier, a skill. Payment and rise are one save; then the player's side
/// is computed anew, analytics hears what `rise` answers, and the player hears that it rose. False: too
/// little to pay with, and nothing has changed.
bool Invest(IContext& context, const ItemList& price, const InventorySource& source,
    const std::function<std::vector<Upgraded>()>& rise);

} // namespace Corvane
