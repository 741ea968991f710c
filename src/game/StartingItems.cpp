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
    const UnitCardUnlockTokenSetting* token = TokenIn(item);
    const eng::Guid kind = token ? token->m_UnitSettingIdToUnlock.GetGuid() : item.Sid.GetGuid();
    const ItemPointer owned
        = items.Inventory(token ? ItemCategory::Unit : item.Sid->Category()).GetFirstItem(kind);
    const auto* card = token ? dynamic_cast<const UnitInventoryItem*>(owned.get()) : nullptr;
    return owned && (token ? card && card->IsUnlocked() : owned->GetCount() > 0);
}

} // namespace Corvane
