#include "cards/screens/CardUpgradeWidget.h"

#include "cards/CardUpgradeService.h"
#include "engine/motion/Tweens.h"
#include "ui/widgets/Slam.h"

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
    const BonusAbilityAttributes& card = *m_Setting;
    m_Card->SetCard(card);
    const auto& upgrades = Service<CardUpgradeService>();
    const bool isUnlocked = upgrades.IsUnlocked(card);
    const ItemList price = upgrades.GetPrice(card);
    const int mostTiers = card.GetMaxUpgradeTier();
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
        PlayUpgrade();
}

/// The new name slams down, and the text below it shakes.
void CardUpgradeWidget::PlayUpgrade() const
{
    Slam(*m_CardName);
    eng::tween::complete(*m_Description);
    eng::tween::punchScale(*m_Description, m_Description->localScale() * 0.35f, 0.4, 6, 0.5f)
        .on(eng::Clock::Real);
}

} // namespace Corvane
