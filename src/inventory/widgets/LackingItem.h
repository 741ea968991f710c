#pragma once

#include "inventory/InventoryIds.h"

namespace eng {
class Object;
}

namespace Corvane {

class IContext;

/// For a price that the player can't pay: leads to where more of that item is sold. One that isn't sold is
/// explained beside the price: it tells where it comes from.
void LeadToMore(IContext& context, const ItemSettingsID& lacking, eng::Object& price);

} // namespace Corvane
