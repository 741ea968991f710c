#include "abilities/bonus/BonusAbilityService.h"
#include "core/ui/TextHandler.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// How far it is to the next choice of cards. Hidden when no more will come.
class RollCurrencyWidget final : public ScreenWidget {
    DESCRIBED(RollCurrencyWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Count); // may be none
    FIELD(eng::Handle<ProgressBarWidget>, m_BackProgress); // runs ahead of the other; may be none
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(float, m_BackProgressBarSpeed) = 0.25f; // seconds of its rise
    FIELD(float, m_FrontProgressBarSpeed) = 0.5f; // of the bar, a second

    void OnShow(bool) override
    {
        Follow(Service<BonusAbilityService>().CurrencyChanged, {this, &RollCurrencyWidget::Refresh});
    }

    void Refresh()
    {
        const int count = Service<BonusAbilityService>().GetCurrencyCount();
        const int target = Service<BonusAbilityService>().GetTargetRollCurrencyCount();
        object().setActive(target > 0);
        if (m_Count)
            m_Count->SetText(std::to_string(count));
        if (target <= 0)
            return;
        const float share = static_cast<float>(count) / static_cast<float>(target);
        if (m_BackProgress)
            m_BackProgress->SetProgress(
                share, m_BackProgressBarSpeed, ProgressBarWidget::Time::Duration, eng::Ease::OutQuart);
        constexpr float BeforeTheCards = 0.12f; // seconds, in which the battle comes to rest
        if (share >= 1)
            m_Progress->SetProgress(share, BeforeTheCards, ProgressBarWidget::Time::Duration);
        else
            m_Progress->SetProgress(
                share, m_FrontProgressBarSpeed, ProgressBarWidget::Time::Speed, eng::Ease::Linear);
    }
};

} // namespace Corvane
