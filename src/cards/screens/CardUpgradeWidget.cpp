#include "cards/screens/CardUpgradeWidget.h"

#include "cards/CardUpgradeService.h"
#include "engine/motion/Tweens.h"

namespace Corvane {

using eng::Ease;

void CardUpgradeWidget::Initialize(IContext& context)
{
    m_CardUpgradeService = context.Services().Require<CardUpgradeService>();
    m_UpgradeButton->SetListener({this, &CardUpgradeWidget::OnUpgradeClicked});
}

void CardUpgradeWidget::SetCard(const SettingsID<BonusAbilityAttributes>& card)
{
    m_Setting = card;
    Refresh();
}

void CardUpgradeWidget::Refresh()
{
    const BonusAbilityAttributes& card = *m_Setting.operator->();
    m_Card->SetCard(card);
    const bool isUnlocked = m_CardUpgradeService->IsUnlocked(card);
    const ItemList price = m_CardUpgradeService->GetPrice(card);
    m_MaxGroup->setActive(isUnlocked && price.empty() && card.GetMaxUpgradeTier() > 0);
    m_Price->SetPrice(isUnlocked ? price : ItemList());
    m_UpgradeButton->object().setActive(isUnlocked && !price.empty());
    m_UpgradeButton->setInteractable(m_CardUpgradeService->CanUpgrade(card));
}

void CardUpgradeWidget::OnUpgradeClicked()
{
    if (m_CardUpgradeService->Upgrade(*m_Setting.operator->()))
        PlayUpgrade();
}

/// The new name slams down, and the text below it shakes.
void CardUpgradeWidget::PlayUpgrade() const
{
    eng::tween::complete(*m_CardName);
    eng::tween::complete(*m_Description);
    const eng::Vec3 scale = m_CardName->localScale();
    m_CardName->setLocalScale(scale * 4.f);
    const eng::Sequence slam = eng::tween::sequence();
    slam.on(eng::Clock::Real).bindTo(*m_CardName);
    slam.append(eng::tween::scale(*m_CardName, scale, 0.35).ease(Ease::InCubic));
    slam.append(eng::tween::scale(*m_CardName, scale * 0.65f, 0.08).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(*m_CardName, scale * 1.15f, 0.12).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(*m_CardName, scale * 0.7f, 0.08).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(*m_CardName, scale, 0.12).ease(Ease::OutBack));
    eng::tween::punchScale(*m_Description, m_Description->localScale() * 0.35f, 0.4, 6, 0.5f)
        .on(eng::Clock::Real);
}

} // namespace Corvane
