#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/EnergyService.h"
#include "ui/screens/ScreenWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// How much energy the player has, of how much, and when the next one comes.
class EnergyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnergyWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(eng::Handle<TextHandler>, m_NextTime); // may be none
    FIELD(LocalizedTermId, m_NextTimeText); // {0}: until the next one
    FIELD(LocalizedTermId, m_FullText);
    EnergyService* m_EnergyService = nullptr;
    const ITimeService* m_TimeService = nullptr;

    void Initialize(IContext& context) override
    {
        m_EnergyService = context.Services().Require<EnergyService>();
        m_EnergyService->Changed.add({this, &EnergyWidget::Refresh});
        m_TimeService = context.Services().Require<ITimeService>();
    }

    void OnShow(bool) override { Refresh(); }
    void OnUpdate(float, bool) override
    {
        if (m_NextTime) // it counts down
            Refresh();
    }

    void Refresh()
    {
        m_Count->SetText(std::to_string(m_EnergyService->GetEnergyCount()) + "/"
            + std::to_string(m_EnergyService->GetMaxEnergy()));
        if (!m_NextTime)
            return;
        const eng::DateTime next = m_EnergyService->GetNextIncrementTime();
        m_NextTime->SetText(next == eng::DateTime::min()
                ? m_FullText.GetTranslation()
                : m_NextTimeText.GetTranslationFormatted(
                      m_TimeService->GetLocalizedTime(next - m_TimeService->UtcNow())));
    }
};

} // namespace Corvane
