#include "cards/gems/GemItemWidget.h"

#include "cards/CharacterInventoryService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/badges/MiniNotificationService.h"
#include "inventory/items/GemInventory.h"

namespace Corvane {

void GemItemWidget::Initialize(IContext& context)
{
    m_Kinds = context.Settings().Require<GemSettingCollection>();
    if (m_GuiButton)
        m_GuiButton->SetListener({this, &GemItemWidget::OnClicked});
}

void GemItemWidget::SetGem(int uid)
{
    m_GemUid = uid;
    const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(uid);
    if (!gem)
        return;
    m_Frame->setHue(gem->GetRarity()->Hue);
    if (m_Pips)
        m_Pips->Show(gem->GetRarity());
    eng::detach(LoadSprite(m_Icon, gem->GetSettings<GemSetting>()->GemTypeIcon));
    eng::detach(LoadSprite(m_SlotIcon, m_Kinds->GetSlotIcon(gem->GetEquipSlot())));
    if (m_LockedGroup)
        m_LockedGroup->setActive(gem->IsLocked());
    if (m_EquippedGroup)
        m_EquippedGroup->setActive(
            !Service<CharacterInventoryService>().GetGemEquippedSetsLabel(uid).empty());
    if (m_NewGroup)
        m_NewGroup->setActive(Service<MiniNotificationService>().HasNewInventoryItem(uid));
}

void GemItemWidget::OnClicked()
{
    if (m_NewGroup)
        m_NewGroup->setActive(false);
    Service<MiniNotificationService>().RemoveNewItem(m_GemUid);
    Clicked.tell(*this);
}

} // namespace Corvane
