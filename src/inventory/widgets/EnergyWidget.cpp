#include "core/ui/TextHandler.h"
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
    FIELD(eng::Handle<TextHandler>, m_NextTime); // may be none
    FIELD(LocalizedTermId, m_NextTimeText); // {0}: until the next one
    FIELD(LocalizedTermId, m_FullText);
    FIELD(eng::Handle<eng::Object>, m_RefillGroup); // shown with m_NextTime while there is room for more
    FIELD(eng::Handle<eng::Object>, m_FullGroup); // and while there is none
    eng::Colour m_DefaultColor;

    void created() override { m_DefaultColor = m_Count->GetColor(); }
    void OnShow(bool) override
    {
        auto& flyovers = Service<CurrencyFlyoverService>();
        flyovers.AddTarget(Settings<ItemSettingsCollection>().EnergyID, object());
        Follow(flyovers.Changed, {this, &EnergyWidget::Refresh});
        Follow(Service<EnergyService>().Changed, {this, &EnergyWidget::Refresh});
    }
    void OnHide(bool, bool) override { Service<CurrencyFlyoverService>().RemoveTarget(object()); }
    void OnUpdate(float, bool) override
    {
        if (m_NextTime) // it counts down
            Refresh();
    }

    TooltipScreenSceneryData Explain() const override
    {
        return TooltipScreenSceneryData::Of({Settings<ItemSettingsCollection>().EnergyID});
    }

    void Refresh()
    {
        const auto& energy = Service<EnergyService>();
        const int overflow
            = Service<IInventoryController>().GetMaxLimit(Settings<ItemSettingsCollection>().EnergyID).second;
        const int arrived
            = std::max(0, energy.GetEnergyCount() - Service<CurrencyFlyoverService>().GetFlying(object()));
        m_Count->SetText(std::to_string(arrived) + "/" + std::to_string(energy.GetMaxEnergy()),
            arrived > energy.GetMaxEnergy() + overflow ? m_OverflowColor : m_DefaultColor);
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
