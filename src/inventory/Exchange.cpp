#include "inventory/Exchange.h"

#include "framework/IContext.h"
#include "inventory/InventoryController.h"
#include "inventory/RewardGrant.h"

namespace Corvane {

std::optional<RewardInfo> Exchange(
    IContext& context, const ItemList& price, const ItemList& goods, const InventorySource& source)
{
    auto& inventory = context.Service<InventoryController>();
    if (!inventory.HasEnoughItems(price)) // asked first: the goods may be of the same kind
        return std::nullopt;
    RewardGrant grant(inventory, goods, source);
    bool isPaid = false;
    eng::guard(nullptr, [&] {
        grant.Apply(); // all of them, or it throws
        isPaid = inventory.Consume(price, source);
    });
    if (!isPaid)
        return std::nullopt; // the goods go back
    grant.Notify();
    return grant.Result();
}

} // namespace Corvane
