#include "cards/screens/UpgradeCardsDetailWidget.h"

#include "cards/CardUpgradeService.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void UpgradeCardsDetailWidget::Initialize(IContext&)
{
    m_SelectButton->SetListener({this, &UpgradeCardsDetailWidget::OnClicked});
}

void UpgradeCardsDetailWidget::SetData(const SettingsID<BonusAbilityAttributes>& card, bool isSelected)
{
    const int tier = Service<CardUpgradeService>().GetTier(*card), left = card->GetMaxUpgradeTier() - tier;
    const bool isNew = !(card == m_Card) || tier != m_Tier;
    m_Card = card;
    m_Tier = tier;
    m_Original->SetCard(*card);
    m_UpgradeArrow->setActive(left > 0);
    m_MaxUpgradeMessage->setActive(left == 0);
    m_SelectButton->object().setActive(!isSelected);
    m_ScrollRect->setAxes(isSelected, false);
    const std::vector<CardTileWidget*> upgrades = PopulateChildWidgets(
        *m_UpgradesContent, *m_CardTemplate, static_cast<size_t>(left), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < upgrades.size(); ++i) {
        upgrades[i]->SetUpgrade(*card, tier + static_cast<int>(i) + 1);
        upgrades[i]->SetSelected(isSelected && i == 0);
    }
    if (isNew)
        m_ScrollRect->setNormalisedPosition({0, 0});
}

void UpgradeCardsDetailWidget::SetFocus(float overlap, float unfocusedAlpha)
{
    const float in = std::pow(overlap, 4.f), out = std::pow(1 - overlap, 4.f);
    m_CanvasGroup->setAlpha(std::lerp(unfocusedAlpha, 1.f, in / (in + out)));
}

} // namespace Corvane
