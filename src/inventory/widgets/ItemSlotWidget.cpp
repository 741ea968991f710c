#include "inventory/widgets/ItemSlotWidget.h"

#include "core/ui/ImageExtensions.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

void ItemSlotWidget::SetItem(const InventoryItemCreateData& item)
{
    SetPicture(item.Sid->ItemIcon(), item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid,
        item.IsStackable() ? item.Count : 0);
}

void ItemSlotWidget::SetPicture(const eng::AssetAddress& icon, const RaritySettingId& rarity, int count)
{
    if (m_Frame && rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    eng::detach(LoadSprite(m_Icon, icon));
    m_Count->SetText(count > 0 ? FlyOverDamageFormatter::Format(count) : "");
}

} // namespace Corvane
