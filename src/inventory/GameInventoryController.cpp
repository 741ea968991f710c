/*
 * Reports to IEconomyAnalytics what the player earns and spends of the tracked items, together
 * with the balances afterwards. The start copies the list of tracked items from the settings and
 * sends a first report of balances, for a separate list of items. Later the base class calls the
 * two hooks once the inventory has changed, so the balances they read already contain the change.
 */
#include "ads/IEconomyAnalytics.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {
namespace {

/// Tells analytics what players earn and spend, of the items that designers name for it.
class GameInventoryController final : public InventoryController {
public:
    void OnStart(IContext& context) override
    {
        InventoryController::OnStart(context);
        const auto& items = *context.Settings().Require<ItemSettingsCollection>();
        // Copied before the early return below, so earning and spending are reported even when the
        // list for the first report is empty.
        m_TrackedItems = items.m_TrackedItems;
        if (items.m_TrackedBalancesItems.empty())
            return eng::logError("No tracked balances items found");
        Service<IEconomyAnalytics>().CurrencyBalance(GetBalances(items.m_TrackedBalancesItems));
    }

protected:
    void OnRewardClaimed(const ItemList& rewards, const InventorySource& source) override
    {
        // Entries of one kind add up under one key: 5 and 3 of the same id are reported as 8.
        ItemAmounts earned;
        for (const InventoryItemCreateData& reward : rewards)
            if (reward.Count > 0 && IsTracked(reward.Sid))
                earned[reward.Sid.ToString()] += reward.Count;
        if (!earned.empty())
            Service<IEconomyAnalytics>().EarnVirtualCurrency(earned, GetBalances(m_TrackedItems), source);
    }

    void OnConsumed(const ItemSettingsID& id, int count, const InventorySource& source) override
    {
        if (IsTracked(id))
            Service<IEconomyAnalytics>().SpendVirtualCurrency(
                {{id.ToString(), count}}, GetBalances(m_TrackedItems), source);
    }

private:
    bool IsTracked(const ItemSettingsID& id) const { return std::ranges::count(m_TrackedItems, id) > 0; }

    ItemAmounts GetBalances(const std::vector<ItemSettingsID>& items) const
    {
        ItemAmounts balances;
        for (const ItemSettingsID& id : items)
            balances[id.ToString()] += GetItemsCountByID(id, false);
        return balances;
    }

    std::vector<ItemSettingsID> m_TrackedItems;
};

const RegisterService<GameInventoryController> Registered;
const NeededMembers<ItemSettingsCollection> Needed{"m_TrackedBalancesItems"};

} // namespace
} // namespace Corvane
