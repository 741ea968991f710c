/*
 * Joins the inventories of all categories into one store by unique id. m_LookUpTable finds the
 * items in use, while m_UsedIDs also holds the ids of saved items that are hidden, so that none is
 * given out twice. Additions, removals and rollback keep both in step with the inventories.
 * Initialize has to run first, because every look-up by category needs what it fills.
 */
#include "inventory/UserInventory.h"

#include "engine/base/Log.h"
#include "framework/DependencyLocator.h"

namespace Corvane {

void UserInventory::Initialize(const DependencyLocator& userData)
{
    // Starting empty lets another saved game be loaded into the same object.
    m_Inventories.clear();
    m_LookUpTable.clear();
    m_UsedIDs.clear();
    for (InventoryBase* inventory : userData.GetAll<InventoryBase>()) {
        if (!m_Inventories.emplace(inventory->Category(), inventory).second)
            throw eng::Error(eng::ErrorKind::InvalidState,
                "two inventories of category " + std::to_string(inventory->Category()));
        inventory->HideUnknownItems();
        if (const size_t hidden = inventory->GetSavedItems().size() - inventory->GetSize())
            eng::logWarning(std::to_string(hidden) + " saved items of category "
                + std::to_string(inventory->Category()) + " are of kinds that the settings don't have");
    }
    // Must come before the table is filled: emplace keeps the first item of an id and would
    // silently leave out the second. It also needs all the inventories, to mark the changed ones.
    MakeUidsUnique();
    for (const auto& [category, inventory] : m_Inventories)
        for (const ItemPointer& item : inventory->GetAllItems()) {
            item->Initialize();
            m_LookUpTable.emplace(item->ItemUID(), item);
        }
}

/// The first one keeps its id. A newer build may have given it out again for kinds that only it knows.
void UserInventory::MakeUidsUnique()
{
    // Collected first and renamed later, when all ids in use are known. With 4, 4 and 0, renaming
    // at once would give the second 4 the id 0, which the third item has; this way it gets 1.
    std::vector<ItemPointer> nameless;
    for (const auto& [category, inventory] : m_Inventories)
        for (const ItemPointer& item : inventory->GetSavedItems())
            if (item->ItemUID() < 0 || !m_UsedIDs.insert(item->ItemUID()).second)
                nameless.push_back(item);
    for (const ItemPointer& item : nameless) {
        eng::logWarning("this saved item gets an id of its own: " + item->ToString());
        item->ID.x = TakeUid();
        ItemChanged(*item);
    }
}

InventoryBase& UserInventory::Inventory(int category) const
{
    const auto found = m_Inventories.find(category);
    if (category == ItemCategory::None || found == m_Inventories.end())
        throw eng::Error(eng::ErrorKind::Argument, "Wrong category check!!! " + std::to_string(category));
    return *found->second;
}

int UserInventory::TakeUid()
{
    // The set is sorted, so the first gap ends the search: 0, 1, 3 gives 2. Without a gap it is
    // the number after the last, and 0 for an empty set.
    int free = 0;
    for (const int used : m_UsedIDs) {
        if (used != free)
            break;
        ++free;
    }
    m_UsedIDs.insert(free);
    return free;
}

ItemPointer UserInventory::CreateItem(const InventoryItemCreateData& item, int itemUid) const
{
    // The item enters neither the inventory nor the table; AddItem does that for those that are
    // owned.
    const ItemPointer created = Inventory(item.Sid->Category()).MakeItem();
    created->Setup(item, itemUid);
    created->Initialize();
    return created;
}

UserInventory::Added UserInventory::AddItem(const InventoryItemCreateData& item)
{
    InventoryBase& inventory = Inventory(item.Sid->Category());
    if (item.Sid->IsStackable()) {
        if (const ItemPointer stack = inventory.GetFirstItem(item.Sid.GetGuid())) {
            // A count of 0 or less leaves the stack as it is, but still answers it.
            if (item.Count > 0) {
                stack->SetCount(AddCounts(stack->GetCount(), item.Count));
                inventory.MarkAsDirty();
            }
            return {false, stack};
        }
    }
    const ItemPointer added = CreateItem(item, TakeUid());
    inventory.AddItem(added);
    m_LookUpTable.emplace(added->ItemUID(), added);
    return {true, added};
}

UserInventory::Consumed UserInventory::ConsumeItem(int uid, int count)
{
    const ItemPointer item = GetItem(uid);
    if (!item)
        return {};
    if (count < 0) {
        eng::logError("Removing " + std::to_string(count) + " is not allowed. Item " + item->ToString());
        return {};
    }
    if (count == 0) {
        eng::logWarning("Removing 0 is unnecessary. Item " + item->ToString());
        return {};
    }
    if (!item->IsStack()) {
        if (count != 1)
            eng::logError("Item " + item->ToString()
                + " is not stackable but you are requesting to consume more items " + std::to_string(count));
        return {true, DeleteItem(uid)};
    }
    // Too few: nothing is taken, not even a part.
    if (item->GetCount() < count)
        return {};
    item->SetCount(item->GetCount() - count);
    ItemChanged(*item);
    // Taking 3 of 5 leaves 2 and deletes nothing. Taking all 5 leaves 0, and the item goes unless
    // its category keeps its items; then it stays with a count of 0.
    return {true, item->GetCount() < 1 && DeleteItem(uid)};
}

bool UserInventory::DeleteItem(int uid)
{
    const ItemPointer item = GetItem(uid);
    // Checked here and not in Remove, because a rollback must also take back items of categories
    // that otherwise keep theirs.
    if (!item || !Inventory(item->Category()).CanRemoveItems())
        return false;
    Remove(uid);
    return true;
}

void UserInventory::Remove(int uid)
{
    // The id must be known. The item is looked up before the table forgets it.
    Inventory(GetItem(uid)->Category()).RemoveItem(uid);
    m_LookUpTable.erase(uid);
    // From here on TakeUid may give the id to another item.
    m_UsedIDs.erase(uid);
}

void UserInventory::DeleteAllItems(int category)
{
    for (const ItemPointer& item : Inventory(category).GetAllItems())
        DeleteItem(item->ItemUID());
}

void UserInventory::DeleteAllItems()
{
    // GetAllUIDs answers a copy, so the table may shrink during the loop.
    for (const int uid : GetAllUIDs())
        DeleteItem(uid);
}

ItemPointer UserInventory::GetItem(int uid) const
{
    const auto found = m_LookUpTable.find(uid);
    return found == m_LookUpTable.end() ? nullptr : found->second;
}

std::vector<int> UserInventory::GetAllUIDs() const
{
    std::vector<int> uids;
    for (const auto& [uid, item] : m_LookUpTable)
        uids.push_back(uid);
    return uids;
}

std::vector<ItemPointer> UserInventory::GetItems(int category, bool filterCount) const
{
    // A copy of the list: the filter below takes nothing out of the inventory.
    std::vector<ItemPointer> items = Inventory(category).GetAllItems();
    if (filterCount)
        std::erase_if(items, [](const ItemPointer& item) { return item->GetCount() < 1; });
    return items;
}

std::function<void()> UserInventory::CaptureRewardRollback()
{
    std::map<int, int> counts;
    for (const auto& [uid, item] : m_LookUpTable)
        counts[uid] = item->GetCount();
    // The function holds this object and a copy of the counts, so the inventory must outlive it.
    return [this, counts] {
        for (const int uid : GetAllUIDs()) {
            const ItemPointer item = GetItem(uid);
            const auto before = counts.find(uid);
            if (before == counts.end()) { // also in categories that delete nothing else
                Remove(uid);
            } else if (item->IsStack() && item->GetCount() != before->second) {
                item->SetCount(before->second);
                ItemChanged(*item);
            }
        }
    };
}

} // namespace Corvane
