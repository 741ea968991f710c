#include "inventory/Exchange.h"

#include "framework/IContext.h"
#include "inventory/InventoryController.h"
#include "inventory/RewardGrant.h"
#include "userdata/UserSaveBatch.h"

namespace Corvane {

std::optional<RewardInfo> Exchange(
    IContext& context, const ItemList& price, const ItemList& goods, const InventorySource& source)
{
    auto& inventory = *context.Services().Require<InventoryController>();
    // Listeners that save in between would write the payment without the goods.
    const UserSaveBatch::Scope oneSave = context.Services().Require<IUserSaveBatch>()->DeferSaves();
    if (!inventory.HasEnoughItems(price)) // asked first: the goods may be of the same kind
        return std::nullopt;
    RewardGrant grant(inventory, goods, source);
    bool isPaid = false;
    eng::guard(nullptr, [&] {
        grant.Apply(); // all of them, or it throws
        isPaid = inventory.Consume(price, SaveUser::Now, source);
    });
    if (!isPaid)
        return std::nullopt; // the goods go back
    grant.Notify();
    inventory.SaveInventory();
    return grant.Result();
}

} // namespace Corvane
