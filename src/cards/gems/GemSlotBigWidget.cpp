#include "cards/gems/GemSlotBigWidget.h"

#include "core/ui/ImageExtensions.h"
#include "inventory/items/GemInventory.h"

namespace Corvane {

void GemSlotBigWidget::SetGem(const GemInventoryItem* gem)
{
    m_GemUid = gem ? gem->ItemUID() : -1;
    m_FullGroup->setActive(gem);
    m_EmptyGroup->setActive(!gem);
    if (!gem)
        return;
    m_Gem->SetGem(m_GemUid);
    const GemRarityInfo& info = gem->GetGemRarityInfo();
    eng::detach(LoadSprite(m_Helped, info.GetIcon()));
    m_Help->SetText(info.GetNumber());
}

void GemSlotBigWidget::SetUsable(bool usable) const
{
    constexpr float Faded = 0.3f;
    m_SelectButton->setInteractable(usable);
    m_CanvasGroup->setAlpha(usable ? 1 : Faded);
}

} // namespace Corvane
