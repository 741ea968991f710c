#include "inventory/widgets/ItemSlotWidget.h"

#include "core/ui/ImageExtensions.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

void ItemSlotWidget::SetItem(const InventoryItemCreateData& item)
{
    const RaritySettingId rarity = item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid;
    if (rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    eng::detach(LoadSprite(m_Icon, item.Sid->ItemIcon()));
    m_Count->SetText(item.IsStackable() ? FlyOverDamageFormatter::Format(item.Count) : "");
}

} // namespace Corvane
