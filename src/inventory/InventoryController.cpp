/*
 * Changes the player's inventory and tells listeners, analytics hooks and the save about it.
 * Granting goes from ClaimReward through Grant to UserInventory and on to Announce, reward by
 * reward; the save and the hook follow at the end. Spending goes from Consume through Take, which
 * collects the changes, to AnnounceTaken, which tells of them when the last one is made. Both end
 * in Announce, and while a RewardGrant is active it records the changes there and calls no
 * listener.
 */
#include "inventory/InventoryController.h"

#include "core/ICrashService.h"
#include "framework/IContext.h"
#include "inventory/InventorySetting.h"
#include "inventory/RewardGrant.h"

namespace Corvane {

void InventoryController::OnStart(IContext& context)
{
    m_InventorySettings = context.Settings().Get<InventorySetting>();
}

void InventoryController::OnRewardClaimed(const ItemList&, const InventorySource&) { }
void InventoryController::OnConsumed(const ItemSettingsID&, int, const InventorySource&) { }

// --- granting

void InventoryController::Grant(InventoryItemCreateData reward, RewardInfo& info)
{
    // Refused before the inventory is touched: the reward lands in LostRewards, so the caller can
    // see what was not granted. A kind saved by rarity needs a valid Rid as well as a valid id.
    if (!reward.Sid.IsValid() || (reward.IsRarityItem() && !reward.Rid.IsValid(Report::Silent))) {
        info.LostRewards.push_back(reward);
        return;
    }
    if (!reward.IsStackable() && reward.Count > 1) {
        eng::logError("ClaimReward: Item is NOT stackable but has count > 1 " + reward.ToString());
        // `reward` is a copy, so the caller's list keeps its count: a request for 3 of such a kind
        // adds one item.
        reward.Count = 1;
    }
    const UserInventory::Added added = m_UserInventory.AddItem(reward);
    // Both lists grow together: the uid at a place belongs to the reward at the same place.
    info.Rewards.push_back(reward);
    info.RewardInventoryUids.push_back(added.Item->ItemUID());
    Announce(added.Item, added.IsNew ? ItemChangeStatus::NewItem : ItemChangeStatus::IncreasedCount,
        reward.IsStackable() ? reward.Count : 1);
}

RewardInfo InventoryController::ClaimReward(const ItemList& rewards, const InventorySource& source)
{
    RewardInfo info;
    for (const InventoryItemCreateData& reward : rewards)
        Grant(reward, info);
    // The save is asked for before analytics hears of the rewards, so a failure in the hook can't
    // keep it from happening.
    Service<IUserSave>().Save();
    eng::guard(nullptr, [&] { OnRewardClaimed(rewards, source); });
    return info;
}

void InventoryController::Announce(const ItemPointer& item, ItemChangeStatus status, int countDiff)
{
    if (m_ActiveRewardGrant) {
        m_ActiveRewardGrant->m_Notifications.push_back({item, status, countDiff});
        return;
    }
    const ItemPointer kept = item; // a listener may delete it
    if (const auto listeners = m_ItemChangeListeners.find(kept->GetSettingsID().GetGuid());
        listeners != m_ItemChangeListeners.end())
        listeners->second.tell(kept, status, countDiff);
    if (const auto listeners = m_CategoryChangeListeners.find(kept->Category());
        listeners != m_CategoryChangeListeners.end())
        listeners->second.tell(kept, status, countDiff);
    m_AnyItemChangeListeners.tell(kept, status, countDiff);
    Messages::Publish(InventoryMessages::ITEM_CHANGE, kept, status, countDiff);
}

// --- spending

bool InventoryController::HasEnoughItems(const ItemList& items) const
{
    std::unordered_map<eng::Guid, int64_t> sums; // an id may stand in the list twice
    for (const InventoryItemCreateData& item : items) {
        if (item.Count < 1) // free, also for who has never had one
            continue;
        const ItemPointer owned = GetFirstItemByID(item.Sid);
        // The sum is kept in 64 bits, so large prices can't wrap. With 7 owned, a price of 5 and 3
        // passes at 5 and fails at 8.
        const int64_t wanted = sums[item.Sid.GetGuid()] += item.Count;
        // No record gives -1; an item outside a stack counts as 1, whatever number it stores.
        const int64_t has = !owned ? -1 : owned->IsStack() ? owned->GetCount() : 1;
        if (wanted > has)
            return false;
    }
    return true;
}

bool InventoryController::Take(int itemUid, int count, Changes& changes)
{
    // Held here because the record may be gone after ConsumeItem, and the listeners still need the
    // item.
    const ItemPointer item = GetItem(itemUid);
    if (!item) {
        // A negative uid, as CreateItem gives to items that aren't owned, fails without an error
        // in the log.
        if (itemUid >= 0)
            eng::logError("Consume: Item with ID:" + std::to_string(itemUid) + " is null");
        return false;
    }
    const UserInventory::Consumed consumed = m_UserInventory.ConsumeItem(itemUid, count);
    if (consumed.Done)
        changes.push_back({item,
            consumed.Deleted ? ItemChangeStatus::DeleteItem : ItemChangeStatus::DecreasedCount, -count});
    return consumed.Done;
}

void InventoryController::AnnounceTaken(const Changes& changes, const InventorySource& source)
{
    for (const ItemChange& change : changes) {
        // CountDiff is negative for spending, so 3 taken arrive here as 3 and at the listeners as
        // -3.
        eng::guard(nullptr, [&] { OnConsumed(change.Item->GetSettingsID(), -change.CountDiff, source); });
        Announce(change.Item, change.Status, change.CountDiff);
    }
    if (!changes.empty())
        Service<IUserSave>().Save();
}

bool InventoryController::Consume(int itemUid, int count, const InventorySource& source)
{
    Changes changes;
    const bool consumed = Take(itemUid, count, changes);
    AnnounceTaken(changes, source);
    return consumed;
}

bool InventoryController::Consume(const ItemList& items, const InventorySource& source)
{
    if (!HasEnoughItems(items))
        return false;
    Changes changes; // told when all is taken: a listener may spend, too
    // HasEnoughItems has found a record for each entry with a count above 0 and summed the
    // repeated ones, so a stack of 8 that pays 5 still holds the 3 for its second entry.
    for (const InventoryItemCreateData& item : items)
        if (item.Count > 0)
            Take(GetFirstItemByID(item.Sid)->ItemUID(), item.Count, changes);
    AnnounceTaken(changes, source);
    return true;
}

// --- asking

ItemPointer InventoryController::GetFirstItemByID(const ItemSettingsID& id) const
{
    return id.IsValid() ? m_UserInventory.Inventory(id->Category()).GetFirstItem(id.GetGuid()) : nullptr;
}

std::vector<ItemPointer> InventoryController::GetItems(int category, bool filterCount) const
{
    return m_UserInventory.GetItems(category, filterCount);
}

int InventoryController::GetItemsCountByID(const ItemSettingsID& id, bool uniqueItemsOnly) const
{
    return id.IsValid() ? m_UserInventory.Inventory(id->Category()).GetItemCount(id, uniqueItemsOnly) : 0;
}

int InventoryController::GetItemsCountByCategory(int category, bool uniqueItemsOnly) const
{
    return m_UserInventory.Inventory(category).GetItemCount(uniqueItemsOnly);
}

std::pair<int, int> InventoryController::GetMaxLimit(const ItemSettingsID& id) const
{
    return m_InventorySettings ? m_InventorySettings->GetItemCountLimit(id) : std::pair(INT32_MAX, 0);
}

void InventoryController::ItemChanged(const InventoryItem& item)
{
    m_UserInventory.ItemChanged(item);
    Service<IUserSave>().Save();
}

ItemPointer InventoryController::CreateItem(const InventoryItemCreateData& item) const
{
    return item.Sid.IsValid() ? m_UserInventory.CreateItem(item, -1) : nullptr;
}

// --- listening

void InventoryController::RegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener)
{
    // An invalid id is neither held nor answered with the first call.
    if (!id.IsValid())
        return;
    Listeners& listeners = m_ItemChangeListeners[id.GetGuid()];
    listeners.remove(listener); // an equal one isn't held twice
    listeners.add(listener);
    // Called after it has been added, with null for an item that the player lacks; the count
    // change of 0 says that nothing has changed yet.
    listener(GetFirstItemByID(id), ItemChangeStatus::UpdateItem, 0);
}

void InventoryController::UnRegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener)
{
    if (const auto found = m_ItemChangeListeners.find(id.GetGuid()); found != m_ItemChangeListeners.end())
        found->second.remove(listener);
}

void InventoryController::RegisterCategoryChange(int category, const ChangeListener& listener)
{
    if (category > ItemCategory::None)
        m_CategoryChangeListeners[category].add(listener);
}

void InventoryController::UnRegisterCategoryChange(int category, const ChangeListener& listener)
{
    if (const auto found = m_CategoryChangeListeners.find(category); found != m_CategoryChangeListeners.end())
        found->second.remove(listener);
}

void InventoryController::RegisterAnyItemChange(const ChangeListener& listener)
{
    m_AnyItemChangeListeners.remove(listener);
    m_AnyItemChangeListeners.add(listener);
}

void InventoryController::UnRegisterAnyItemChange(const ChangeListener& listener)
{
    m_AnyItemChangeListeners.remove(listener);
}

} // namespace Corvane
