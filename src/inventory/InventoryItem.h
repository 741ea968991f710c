#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// One thing that the player owns, or a stack of one kind. Listeners may delete an item while it is being
/// announced, so it is held by shared pointers.
class InventoryItem : public virtual Locatable {
    DESCRIBED(InventoryItem)
protected:
    FIELD(ItemSettingsID, Sid);
    FIELD(eng::Int4, ID) { 0 }; // unique id, count, and two numbers that each kind uses its own way

public:
    virtual int Category() const = 0;
    virtual bool IsStack() const = 0;
    /// After loading and creating, before anybody uses it.
    virtual void Initialize() { }
    virtual RaritySettingId GetRarity() const;

    int ItemUID() const { return ID.x; }
    int GetCount() const { return IsStack() ? ID.y : 1; }
    void SetCount(int count) { ID.y = count; }

    const ItemSettingsID& GetSettingsID() const { return Sid; }
    const IItemSettings* GetSettings() const { return Sid.GetSettings(); }
    template <class T> const T* GetSettings() const // none when they are of another class
    {
        return dynamic_cast<const T*>(Sid.GetSettings());
    }
    std::string ToString() const;

private:
    friend class UserInventory;
    void Setup(const InventoryItemCreateData& data, int uid)
    {
        Sid = data.Sid;
        ID = {uid, data.Count, 0, 0};
        OnCreated(data);
    }
    virtual void OnCreated(const InventoryItemCreateData& data) { static_cast<void>(data); }
};

using ItemPointer = std::shared_ptr<InventoryItem>;

} // namespace Corvane
