#pragma once

#include "inventory/InventoryItem.h"
#include "inventory/ItemCategory.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// The saved items of one category, in the order in which they came. Those of a kind that the settings don't
/// have (any more) stay in the save, and nobody gets to see them.
class InventoryBase : public DataModule {
    DESCRIBED(InventoryBase, DataModule)
public:
    virtual int Category() const = 0;
    virtual bool CanRemoveItems() const { return true; } // some kinds stay, if only as a stack of 0
    virtual ItemPointer MakeItem() const = 0;
    virtual void HideUnknownItems() = 0; // after loading
    virtual std::vector<ItemPointer> GetSavedItems() const = 0; // with those that are hidden
    virtual std::vector<ItemPointer> GetAllItems() const = 0;
    virtual size_t GetSize() const = 0;
    virtual const InventoryItem& GetItemAt(size_t place) const = 0;
    virtual void AddItem(const ItemPointer& item) = 0;
    virtual void RemoveItem(int uid) = 0;

    ItemPointer GetFirstItem(const eng::Guid& itemSettingGuid) const;
    /// The sum of all counts, or how many records have any.
    int GetItemCount(bool uniqueItemsOnly) const;
    int GetItemCount(const ItemSettingsID& id, bool uniqueItemsOnly) const;

protected:
    /// Whether the settings still have its kind, and its rarity.
    static bool IsKnown(const InventoryItem& item);

private:
    int Sum(const ItemSettingsID* id, bool uniqueItemsOnly) const;
};

template <class T> class InventoryTemplate : public InventoryBase {
    DESCRIBED_TEMPLATE(InventoryTemplate, InventoryBase)
    FIELD(std::vector<std::shared_ptr<T>>, m_Items);
    std::vector<std::shared_ptr<T>> m_Known; // of these

public:
    int Category() const override { return T::CategoryNumber; }
    ItemPointer MakeItem() const override { return std::make_shared<T>(); }
    void HideUnknownItems() override
    {
        std::erase(m_Items, nullptr);
        m_Known = m_Items;
        std::erase_if(m_Known, [](const auto& item) { return !InventoryBase::IsKnown(*item); });
    }
    std::vector<ItemPointer> GetSavedItems() const override { return {m_Items.begin(), m_Items.end()}; }
    std::vector<ItemPointer> GetAllItems() const override { return {m_Known.begin(), m_Known.end()}; }
    size_t GetSize() const override { return m_Known.size(); }
    const InventoryItem& GetItemAt(size_t place) const override { return *m_Known[place]; }
    void AddItem(const ItemPointer& item) override
    {
        m_Items.push_back(std::dynamic_pointer_cast<T>(item));
        m_Known.push_back(m_Items.back());
        MarkAsDirty();
    }
    void RemoveItem(int uid) override
    {
        for (auto* items : {&m_Items, &m_Known})
            std::erase_if(*items, [uid](const auto& item) { return item->ItemUID() == uid; });
        MarkAsDirty();
    }
};

} // namespace Corvane
