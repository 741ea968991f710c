#pragma once

#include "inventory/InventoryBase.h"

#include <functional>
#include <map>
#include <set>

namespace Corvane {

class DependencyLocator;

/// All items of the player, by their unique ids. It tells nobody of changes: features go through the
/// inventory controller.
class UserInventory {
public:
    /// From a saved game that may be damaged, or older than the settings.
    void Initialize(const DependencyLocator& userData);

    struct Added {
        bool IsNew = false; // else it went onto a stack
        ItemPointer Item;
    };
    Added AddItem(const InventoryItemCreateData& item);
    /// One that is shown, but not owned.
    ItemPointer CreateItem(const InventoryItemCreateData& item, int itemUid) const;

    struct Consumed {
        bool Done = false; // false: nothing has changed
        bool Deleted = false;
    };
    Consumed ConsumeItem(int uid, int count);
    bool DeleteItem(int uid); // false for kinds that are never deleted
    void DeleteAllItems(int category);
    void DeleteAllItems();

    ItemPointer GetItem(int uid) const; // none for an unknown one
    std::vector<int> GetAllUIDs() const;
    InventoryBase& Inventory(int category) const; // throws for a category without one
    std::vector<ItemPointer> GetItems(int category, bool filterCount) const; // if asked, with a count only

    void ItemChanged(const InventoryItem& item) { Inventory(item.Category()).MarkAsDirty(); }

    /// Remembers all that is owned. The call that it answers undoes additions made since; it doesn't bring
    /// back what was deleted.
    std::function<void()> CaptureRewardRollback();

private:
    void MakeUidsUnique();
    int TakeUid(); // the smallest free one
    void Remove(int uid);

    std::map<int, InventoryBase*> m_Inventories; // by category
    std::map<int, ItemPointer> m_LookUpTable; // by unique id
    std::set<int> m_UsedIDs;
};

} // namespace Corvane
