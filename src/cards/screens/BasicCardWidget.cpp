#include "cards/screens/BasicCardWidget.h"

#include "cards/ICardService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

void BasicCardWidget::Initialize(IContext&)
{
    if (m_Button)
        m_Button->SetListener({this, &BasicCardWidget::OnClicked});
}

void BasicCardWidget::SetCard(const UnitSettingId& unit)
{
    if (!(m_Card == unit))
        eng::detach(LoadSprite(m_CardIcon, {})); // else the last one's face stays until this one's is loaded
    m_Card = unit;
    const UnitInventoryItem* card = Service<ICardService>().GetCard(unit);
    if (m_CardName)
        m_CardName->SetText(unit->GetItemName());
    if (m_CardLevel)
        m_CardLevel->SetText(std::to_string(card ? card->GetLevel() : 1));
    if (m_CardFrame && unit->ItemRarity.IsValid())
        m_CardFrame->setHue(unit->ItemRarity->Hue);
    if (m_Pips)
        m_Pips->Show(unit->ItemRarity);
    if (m_LockedGroup) {
        const bool isLocked = !Service<ICardService>().IsUnlocked(unit);
        m_LockedGroup->setActive(isLocked);
        m_CardIcon->setColour(isLocked ? eng::rgb(0x3D2F63) : eng::Colour()); // hardly more than its outline
    }
    eng::detach(LoadSprite(m_CardIcon, unit->m_SlotIcon));
    if (m_CardElementIcon)
        m_CardElementIcon->SetElement(unit->m_ElementType);
}

} // namespace Corvane
