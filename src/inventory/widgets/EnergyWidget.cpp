#include "inventory/EnergyService.h"
#include "inventory/widgets/CurrencyCounterWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// How much energy the player has, of how much, and when the next one comes.
class EnergyWidget final : public CurrencyCounterWidget {
    DESCRIBED(EnergyWidget, CurrencyCounterWidget)
    FIELD(eng::Handle<TextHandler>, m_NextTime); // may be none
    FIELD(LocalizedTermId, m_NextTimeText); // {0}: until the next one
    FIELD(LocalizedTermId, m_FullText);
    FIELD(eng::Handle<eng::Object>, m_RefillGroup); // shown with m_NextTime while there is room for more
    FIELD(eng::Handle<eng::Object>, m_FullGroup); // and while there is none

    int GetLimit() const override { return Service<EnergyService>().GetMaxEnergy(); }
    void OnShow(bool isOnTop) override
    {
        CurrencyCounterWidget::OnShow(isOnTop);
        Follow(Service<EnergyService>().Changed, {this, &EnergyWidget::OnEnergyChanged});
    }
    void OnUpdate(float time, bool isTopScreen) override
    {
        CurrencyCounterWidget::OnUpdate(time, isTopScreen);
        ShowNextTime();
    }
    void OnEnergyChanged()
    {
        Refresh();
        ShowNextTime();
    }

    void ShowNextTime()
    {
        if (!m_NextTime)
            return;
        const auto& energy = Service<EnergyService>();
        const auto& time = Service<ITimeService>();
        const eng::DateTime next = energy.GetNextIncrementTime();
        const bool isFull = energy.MaxEnergyReached();
        m_RefillGroup->setActive(!isFull);
        m_FullGroup->setActive(isFull);
        if (isFull)
            m_NextTime->SetText(m_FullText.GetTranslation());
        else if (next != eng::DateTime::min()) // it is timed a moment after the first one was spent
            m_NextTime->SetText(
                m_NextTimeText.GetTranslationFormatted(time.GetLocalizedTime(next - time.UtcNow())));
    }
};

} // namespace Corvane
