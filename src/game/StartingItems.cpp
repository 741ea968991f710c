#include "game/StartingItems.h"

#include "inventory/UserInventory.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

namespace {

const UnitCardUnlockTokenSetting* TokenIn(const InventoryItemCreateData& item)
{
    return dynamic_cast<const UnitCardUnlockTokenSetting*>(item.Sid.GetSettings());
}

} // namespace

ItemPointer GiveStartingItem(UserInventory& items, const InventoryItemCreateData& item)
{
    InventoryItemCreateData wanted = item;
    const UnitCardUnlockTokenSetting* token = TokenIn(item);
    if (token)
        wanted.Sid = ItemSettingsID(token->m_UnitSettingIdToUnlock.GetGuid());
    if (!wanted.Sid.IsValid())
        return nullptr;
    const ItemPointer given = items.AddItem(wanted).Item;
    auto* card = dynamic_cast<UnitInventoryItem*>(given.get());
    if (token && card) {
        card->SetUnlocked(true);
        items.ItemChanged(*card);
    }
    return given;
}

bool OwnsStartingItem(const UserInventory& items, const InventoryItemCreateData& item)
{
    if (const UnitCardUnlockTokenSetting* token = TokenIn(item)) {
        const ItemPointer card
            = items.Inventory(ItemCategory::Unit).GetFirstItem(token->m_UnitSettingIdToUnlock.GetGuid());
        return card && dynamic_cast<const UnitInventoryItem&>(*card).IsUnlocked();
    }
    const ItemPointer owned = items.Inventory(item.Sid->Category()).GetFirstItem(item.Sid.GetGuid());
    return owned && owned->GetCount() > 0;
}

} // namespace Corvane
