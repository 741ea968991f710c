#include "cards/screens/CardUpgradeWidget.h"

#include "cards/CardUpgradeService.h"

namespace Corvane {

void CardUpgradeWidget::Initialize(IContext&)
{
    m_UpgradeButton->SetListener({this, &CardUpgradeWidget::OnUpgradeClicked});
    m_Price->Changed.add({this, &CardUpgradeWidget::Refresh});
}

void CardUpgradeWidget::SetCard(const SettingsID<BonusAbilityAttributes>& card)
{
    m_Setting = card;
    Refresh();
}

void CardUpgradeWidget::Refresh()
{
    if (m_Setting.IsEmpty())
        return; // the unit on show has no such cards, and this one waits for another
    const BonusAbilityAttributes& card = *m_Setting;
    m_Card->SetCard(card);
    const auto& upgrades = Service<CardUpgradeService>();
    const bool isUnlocked = upgrades.IsUnlocked(card);
    const ItemList price = upgrades.GetPrice(card);
    const int mostTiers = card.GetMaxUpgradeTier();
    m_Rise->SetText(isUnlocked ? upgrades.DescribeNextTier(card) : "");
    m_MaxGroup->setActive(isUnlocked && mostTiers > 0 && upgrades.GetTier(card) >= mostTiers);
    m_Price->SetPrice(isUnlocked ? price : ItemList());
    m_UpgradeButton->object().setActive(isUnlocked && !price.empty());
    m_UpgradeButton->setInteractable(upgrades.CanUpgrade(card));
}

void CardUpgradeWidget::OnUpgradeClicked()
{
    m_Price->Pay({this, &CardUpgradeWidget::Upgrade});
}

void CardUpgradeWidget::Upgrade()
{
    if (Service<CardUpgradeService>().Upgrade(*m_Setting))
        m_Card->PlayUpgrade();
}

} // namespace Corvane
