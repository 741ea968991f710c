#include "cards/screens/CardTileWidget.h"

#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "engine/motion/Tweens.h"
#include "inventory/items/UnitInventory.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

void CardTileWidget::Initialize(IContext&)
{
    m_CardButton->SetListener({this, &CardTileWidget::OnClicked});
}

void CardTileWidget::SetCard(const BonusAbilitySetting& card)
{
    m_Setting = card;
    m_Card->SetCard(card);
    const bool isUnlocked = Service<CardUpgradeService>().IsUnlocked(card);
    m_LockedGroup->setActive(!isUnlocked);
    if (isUnlocked)
        return;
    const BaseUnitSetting& unit = *card.GetUnit();
    const UnitInventoryItem* owned = Service<CardService>().GetCard(card.GetUnit());
    m_UnlockText->SetText(owned && owned->IsUnlocked()
            ? m_UnlockAtText.GetTranslationFormatted(
                  unit.GetItemName(), CardUpgradeService::GetRequiredLevel(card))
            : unit.m_LockedText.GetTranslationFormatted(unit.m_UnlockLevel));
}

void CardTileWidget::SetUpgrade(const BonusAbilitySetting& card, int tier)
{
    m_Setting = card;
    m_Card->SetCard(card, tier);
    m_LockedGroup->setActive(false);
}

/// The new name slams down, and the text below it shakes.
void CardTileWidget::PlayUpgrade() const
{
    GuiButton::Rest(); // a second tap would pay for the tier after it
    Slam(*m_CardName);
    eng::tween::complete(*m_Description);
    eng::tween::punchScale(*m_Description, m_Description->localScale() * 0.35f, 0.4, 6, 0.5f)
        .on(eng::Clock::Real);
}

} // namespace Corvane
