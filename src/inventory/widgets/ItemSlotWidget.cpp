#include "inventory/widgets/ItemSlotWidget.h"

#include "abilities/loot/RollTableSettings.h"
#include "core/ui/ImageExtensions.h"
#include "inventory/badges/MiniNotificationService.h"
#include "inventory/items/GemInventory.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

void ItemSlotWidget::SetItem(const InventoryItemCreateData& item, int uid)
{
    m_Item = item;
    m_Description.clear();
    ShowOwned(uid);
    if (m_Name)
        m_Name->SetText(item.Sid->GetItemName());
    ShowPicture(item.Sid->ItemIcon(), m_Item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : m_Item.Rid);
    const auto* several = dynamic_cast<const IMultiItemSettings*>(&*item.Sid);
    const eng::Int2 count = (several ? several->GetItemCount() : eng::Int2(1)) * item.Count;
    if (count.x < count.y)
        SetRange(count);
    else
        SetCount(item.IsStackable() && !(several && count.y == 1) ? count.y : 0); // a chest is just that
}

/// What only the thing itself knows. A freed id may name another one by now.
void ItemSlotWidget::ShowOwned(int uid)
{
    ItemPointer owned = uid < 0 ? nullptr : Service<IInventoryController>().GetItem(uid);
    if (owned && !(owned->GetSettingsID() == m_Item.Sid))
        owned = nullptr;
    const auto* gem = dynamic_cast<const GemInventoryItem*>(owned.get());
    if (gem)
        m_Item.Rid = gem->GetRarity();
    Mark(m_NewGroup, owned && Service<MiniNotificationService>().HasNewInventoryItem(uid));
    Mark(m_LockedGroup, gem && gem->IsLocked());
    Mark(m_LostGroup, false);
    if (m_GearIcon) {
        m_GearIcon->object().setActive(gem);
        if (gem)
            eng::detach(
                LoadSprite(m_GearIcon, Settings<GemSettingCollection>().GetSlotIcon(gem->GetEquipSlot())));
    }
}

void ItemSlotWidget::SetPreview(const RewardItemPreview& preview)
{
    m_Item = {};
    m_Description = preview.ItemTooltip;
    ShowOwned(-1);
    ShowPicture(preview.ItemIcon, preview.Rarity);
    SetRange({preview.Least, preview.ItemCount});
}

void ItemSlotWidget::SetRange(eng::Int2 count)
{
    if (count.x >= count.y)
        return SetCount(count.y);
    if (m_Count)
        m_Count->SetText(
            FlyOverDamageFormatter::Format(count.x) + "-" + FlyOverDamageFormatter::Format(count.y));
}

void ItemSlotWidget::SetCount(int count)
{
    if (m_Count)
        m_Count->SetText(count > 0 ? FlyOverDamageFormatter::Format(count) : "");
}

void ItemSlotWidget::ShowPicture(const eng::AssetAddress& icon, const RaritySettingId& rarity)
{
    if (m_Frame && rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    if (m_Pips)
        m_Pips->Show(rarity);
    eng::detach(LoadSprite(m_Icon, icon));
}

TooltipScreenSceneryData ItemSlotWidget::Explain() const
{
    TooltipScreenSceneryData told;
    told.Item = m_Item;
    told.Text = m_Description;
    return told;
}

} // namespace Corvane
