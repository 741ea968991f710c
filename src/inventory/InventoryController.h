/*
 * Holds the player's items in UserInventory, next to the listeners who want to hear of changes.
 * OnStart fetches the limits from the settings, and InitInventoryData fills the inventory from the
 * saved game, so questions about owned items make sense after that. Changes of counts pass through
 * the private steps Grant or Take and end in Announce; a new way to change counts has to go there
 * too, or listeners miss it. A derived class hears of earnings and spendings through two hooks
 * that do nothing here.
 */
#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/UserInventory.h"

#include <map>
#include <unordered_map>

namespace Corvane {

class InventorySetting;
class RewardGrant;

class InventoryController : public IInventoryController, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;
    /// When the saved game has been loaded.
    void InitInventoryData(const DependencyLocator& userData) { m_UserInventory.Initialize(userData); }
    // Changes made directly on this object don't pass through Announce.
    UserInventory& GetUserInventory() { return m_UserInventory; }

    RewardInfo ClaimReward(const ItemList& rewards, const InventorySource& source) override;
    bool Consume(const ItemList& items, const InventorySource& source) override;
    bool Consume(int itemUid, int count, const InventorySource& source) override;
    bool HasEnoughItems(const ItemList& items) const override;

    ItemPointer GetItem(int itemUid) const override { return m_UserInventory.GetItem(itemUid); }
    ItemPointer GetFirstItemByID(const ItemSettingsID& id) const override;
    std::vector<ItemPointer> GetItems(int category, bool filterCount) const override;
    int GetItemsCountByID(const ItemSettingsID& id, bool uniqueItemsOnly) const override;
    int GetItemsCountByCategory(int category, bool uniqueItemsOnly) const override;

    void RegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener) override;
    void UnRegisterItemChange(const ItemSettingsID& id, const ChangeListener& listener) override;
    void RegisterCategoryChange(int category, const ChangeListener& listener) override;
    void UnRegisterCategoryChange(int category, const ChangeListener& listener) override;
    void RegisterAnyItemChange(const ChangeListener& listener) override;
    void UnRegisterAnyItemChange(const ChangeListener& listener) override;

    std::pair<int, int> GetMaxLimit(const ItemSettingsID& id) const override;
    void ItemChanged(const InventoryItem& item) override;
    ItemPointer CreateItem(const InventoryItemCreateData& item) const override;

protected:
    // For analytics: failures are reported and change nothing.
    virtual void OnRewardClaimed(const ItemList& rewards, const InventorySource& source);
    // Called once per taken entry, after the whole list has been taken; `count` comes without the
    // minus sign of CountDiff.
    virtual void OnConsumed(const ItemSettingsID& id, int count, const InventorySource& source);

private:
    friend class RewardGrant;
    using Changes = std::vector<ItemChange>;
    using Listeners = eng::Notice<const ItemPointer&, ItemChangeStatus, int>;

    void Grant(InventoryItemCreateData reward, RewardInfo& info);
    void Announce(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    // Makes the change and appends it to `changes`, but announces nothing: the caller passes the
    // list to AnnounceTaken.
    bool Take(int itemUid, int count, Changes& changes);
    void AnnounceTaken(const Changes& changes, const InventorySource& source);

    UserInventory m_UserInventory;
    // When this is null, GetMaxLimit answers INT32_MAX and 0, which means no limit.
    const InventorySetting* m_InventorySettings = nullptr;
    RewardGrant* m_ActiveRewardGrant = nullptr; // records changes while it is being applied
    // By the Guid of the item's settings, so a listener follows a kind and not a single record.
    std::unordered_map<eng::Guid, Listeners> m_ItemChangeListeners;
    std::map<int, Listeners> m_CategoryChangeListeners;
    Listeners m_AnyItemChangeListeners;
};

} // namespace Corvane
