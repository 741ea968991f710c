#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace eng {
class Object;
}

namespace Corvane {

class IContext;

/// For a price that the player can't pay: leads to where more of that item is sold. One that isn't sold is
/// explained beside the price: it tells where it comes from. So are cards, with how many are missing.
void LeadToMore(IContext& context, const InventoryItemCreateData& lacking, eng::Object& price);

} // namespace Corvane
