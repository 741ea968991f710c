#include "cards/screens/HeroPathWidget.h"

#include "cards/CardUpgradeService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

void HeroPathWidget::Initialize(IContext&)
{
    m_Button->SetListener({this, &HeroPathWidget::OnClicked});
}

void HeroPathWidget::SetStep(const HeroPathStep& step, int unitLevel)
{
    m_Step = step;
    const BonusAbilityAttributes* card = step.Card;
    m_Frame->setHue(card ? card->ItemRarity->Hue : m_TalentHue);
    eng::detach(LoadSprite(m_Icon, card ? card->MainIcon : step.Ability->Icon));
    m_LockedGroup->setActive(unitLevel < step.Level);
    m_LevelText->SetText(std::to_string(step.Level));
    m_TierGroup->setActive(card && card->GetMaxUpgradeTier() > 0 && unitLevel >= step.Level);
    const int tier = card ? Service<CardUpgradeService>().GetTier(*card) : 0;
    for (size_t i = 0; i < m_TierPips.size(); ++i)
        m_TierPips[i]->setActive(static_cast<int>(i) < tier);
}

} // namespace Corvane
