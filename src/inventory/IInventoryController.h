#pragma once

#include "core/Messages.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItem.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

ENUMERATION(
    ItemChangeStatus, None, IncreasedCount, DecreasedCount, NewItem, DeleteItem, FirstUseOfItem, UpdateItem)

struct ItemChange {
    ItemPointer Item;
    ItemChangeStatus Status;
    int CountDiff;
};

/// Through it every feature grants, spends and finds items. Each change asks for a save.
class IInventoryController : public virtual Locatable {
public:
    /// `item` is none only in the first call of a new listener whose item the player hasn't.
    using ChangeListener = eng::Callback<const ItemPointer&, ItemChangeStatus, int /* change of the count */>;

    virtual RewardInfo ClaimReward(const ItemList& rewards, const InventorySource& source = {}) = 0;

    /// Asks for all, then takes all: false leaves everything as it was.
    virtual bool Consume(const ItemList& items, const InventorySource& source = {}) = 0;
    virtual bool Consume(int itemUid, int count, const InventorySource& source = {}) = 0;
    virtual bool HasEnoughItems(const ItemList& items) const = 0;
    /// What lacks for the last part of a price that the player can't pay; nothing when they can pay all.
    InventoryItemCreateData GetMissingItem(const ItemList& items) const
    {
        ItemList price;
        for (auto item = items.rbegin(); item != items.rend(); ++item) {
            price.push_back(*item);
            if (HasEnoughItems(price))
                continue;
            int asked = 0;
            for (const InventoryItemCreateData& part : price)
                if (part.Sid == item->Sid)
                    asked = AddCounts(asked, part.Count);
            return {item->Sid, asked - GetItemsCountByID(item->Sid)};
        }
        return {};
    }

    virtual ItemPointer GetItem(int itemUid) const = 0;
    virtual ItemPointer GetFirstItemByID(const ItemSettingsID& id) const = 0; // none when the player has none
    virtual std::vector<ItemPointer> GetItems(int category, bool filterCount = false) const = 0;
    virtual int GetItemsCountByID(const ItemSettingsID& id, bool uniqueItemsOnly = false) const = 0;
    virtual int GetItemsCountByCategory(int category, bool uniqueItemsOnly = false) const = 0;
    bool HasItem(const ItemSettingsID& id) const
    {
        return GetFirstItemByID(id) != nullptr;
    } // even a stack of 0

    /// The listener is called at once with what the player has now.
    virtual void RegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener) = 0;
    virtual void UnRegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener) = 0;
    virtual void RegisterCategoryChange(int category, const ChangeListener& listener) = 0;
    virtual void UnRegisterCategoryChange(int category, const ChangeListener& listener) = 0;
    virtual void RegisterAnyItemChange(const ChangeListener& listener) = 0;
    virtual void UnRegisterAnyItemChange(const ChangeListener& listener) = 0;

    virtual std::pair<int, int> GetMaxLimit(const ItemSettingsID& id) const
        = 0; // the most that fits, the overflow
    /// After changing an item's own fields.
    virtual void ItemChanged(const InventoryItem& item) = 0;
    /// One that is shown, but not owned.
    virtual ItemPointer CreateItem(const InventoryItemCreateData& item) const = 0;
};

namespace InventoryMessages {
inline const MessageChannel<const ItemPointer&, ItemChangeStatus, int> ITEM_CHANGE("ITEM_CHANGE", 7);
} // namespace InventoryMessages

} // namespace Corvane
