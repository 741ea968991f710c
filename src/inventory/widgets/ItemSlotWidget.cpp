#include "inventory/widgets/ItemSlotWidget.h"

#include "abilities/loot/RollTableSettings.h"
#include "core/ui/ImageExtensions.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void ItemSlotWidget::SetItem(const InventoryItemCreateData& item)
{
    m_Item = item;
    m_Description.clear();
    ShowPicture(item.Sid->ItemIcon(), item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid);
    const auto* several = dynamic_cast<const IMultiItemSettings*>(item.Sid.operator->());
    const eng::Int2 count = (several ? several->GetItemCount() : eng::Int2(1)) * item.Count;
    if (count.x < count.y)
        m_Count->SetText(eng::format("{0}-{1}", count.x, count.y));
    else
        SetCount(item.IsStackable() ? count.y : 0);
}

void ItemSlotWidget::SetPreview(const RewardItemPreview& preview)
{
    m_Item = {};
    m_Description = preview.ItemTooltip;
    ShowPicture(preview.ItemIcon, preview.Rarity);
    SetCount(preview.ItemCount);
}

void ItemSlotWidget::SetCount(int count)
{
    m_Count->SetText(count > 0 ? FlyOverDamageFormatter::Format(count) : "");
}

void ItemSlotWidget::ShowPicture(const eng::AssetAddress& icon, const RaritySettingId& rarity)
{
    if (m_Frame && rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    eng::detach(LoadSprite(m_Icon, icon));
}

void ItemSlotWidget::pointerClicked(eng::PointerData& pointer)
{
    const bool isKnown = m_Item.Sid.IsValid() || !m_Description.empty();
    if (pointer.isDragging || !m_Context || !isKnown || LiesOnButton(object()))
        return;
    TooltipScreenSceneryData told;
    told.Item = m_Item;
    told.Text = m_Description;
    told.Anchor = &eng::Rectangle::require(object());
    ShowTooltip(*m_Context, std::move(told));
}

} // namespace Corvane
