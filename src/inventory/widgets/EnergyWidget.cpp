#include "core/ui/TextHandler.h"
#include "engine/tasks/Time.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/EnergyService.h"
#include "inventory/ItemSettingsCollection.h"
#include "ui/tooltips/ExplainedWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// How much energy the player has, of how much, and when the next one comes.
class EnergyWidget final : public ExplainedWidget {
    DESCRIBED(EnergyWidget, ExplainedWidget)
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(eng::Colour, m_OverflowColor) = eng::rgb(0xCDF28C); // more than the maximum and its overflow
    FIELD(float, m_PauseSeconds) = 0.2f; // before it rises: a screen may come that shows the gain first
    FIELD(eng::Handle<TextHandler>, m_NextTime); // may be none
    FIELD(LocalizedTermId, m_NextTimeText); // {0}: until the next one
    FIELD(LocalizedTermId, m_FullText);
    FIELD(eng::Handle<eng::Object>, m_RefillGroup); // shown with m_NextTime while there is room for more
    FIELD(eng::Handle<eng::Object>, m_FullGroup); // and while there is none
    eng::Colour m_DefaultColor;
    int m_Shown = -1; // none yet
    double m_RisesAt = 0; // real time; 0: all that has arrived is shown

    void created() override { m_DefaultColor = m_Count->GetColor(); }
    void OnShow(bool) override
    {
        auto& flyovers = Service<CurrencyFlyoverService>();
        m_Shown = -1;
        flyovers.AddTarget(Settings<ItemSettingsCollection>().EnergyID, object());
        Follow(flyovers.Changed, {this, &EnergyWidget::Refresh});
        Follow(Service<EnergyService>().Changed, {this, &EnergyWidget::Refresh});
    }
    void OnHide(bool, bool) override { Service<CurrencyFlyoverService>().RemoveTarget(object()); }
    void OnUpdate(float, bool) override
    {
        if (m_NextTime || m_RisesAt > 0) // it counts down
            Refresh();
    }

    TooltipScreenSceneryData Explain() const override
    {
        return TooltipScreenSceneryData::Of({Settings<ItemSettingsCollection>().EnergyID});
    }

    void ShowArrived(int count)
    {
        const bool rises = m_Shown >= 0 && count > m_Shown;
        if (rises && m_RisesAt == 0)
            m_RisesAt = eng::sinceStart() + static_cast<double>(m_PauseSeconds);
        if (rises && eng::sinceStart() < m_RisesAt)
            return;
        m_Shown = count;
        m_RisesAt = 0;
    }

    void Refresh()
    {
        const auto& energy = Service<EnergyService>();
        const int overflow
            = Service<IInventoryController>().GetMaxLimit(Settings<ItemSettingsCollection>().EnergyID).second;
        ShowArrived(
            std::max(0, energy.GetEnergyCount() - Service<CurrencyFlyoverService>().GetFlying(object())));
        m_Count->SetText(std::to_string(m_Shown) + "/" + std::to_string(energy.GetMaxEnergy()),
            m_Shown > energy.GetMaxEnergy() + overflow ? m_OverflowColor : m_DefaultColor);
        if (!m_NextTime)
            return;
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
