#include "cards/screens/HeroPathScreenWidget.h"

#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardUpgradeService.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void HeroPathScreenWidget::SetUnit(const BaseUnitSetting& unit, int level)
{
    std::vector<HeroPathStep> steps;
    const auto add = [&steps](const HeroPathStep& step) { // behind the others of its level
        steps.insert(std::ranges::upper_bound(steps, step.Level, {}, &HeroPathStep::Level), step);
    };
    for (const Talent& talent : unit.Talents)
        add({talent.UnlockLevel, &talent});
    for (const BonusAbilitySetting* card : Service<HeroCardLookupService>().GetCardsForHero(unit.GetGuid()))
        if (const auto* better = dynamic_cast<const BonusAbilityAttributes*>(card))
            if (const int required = CardUpgradeService::GetGateLevel(*better); required > 0)
                add({required, nullptr, better});

    const auto widgets
        = PopulateChildWidgets(*m_Content, *m_HeroPathWidgetTemplate, steps.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < steps.size(); ++i) {
        widgets[i]->SetStep(steps[i], level);
        widgets[i]->Clicked.clear();
        widgets[i]->Clicked.add({this, &HeroPathScreenWidget::OnClicked});
    }
    const auto reached
        = std::ranges::count_if(steps, [&](const HeroPathStep& step) { return step.Level <= level; });
    m_UnlockedCount->SetText(std::to_string(reached) + "/" + std::to_string(steps.size()));
}

} // namespace Corvane
