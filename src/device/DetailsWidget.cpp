#include "core/Lifecycle.h"
#include "device/IPerformanceService.h"
#include "engine/ui/DropDown.h"
#include "framework/IContext.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Lets the player choose between a fine picture and a fast one.
class DetailsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DetailsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::DropDown>, m_DropDown);
    FIELD(std::vector<LocalizedTermId>, m_Names); // as the game sees fit, then from few details to many

    static constexpr std::array Choices{PerformanceDetails::NotSet, PerformanceDetails::Low,
        PerformanceDetails::Medium, PerformanceDetails::High};

    void Initialize(IContext&) override { m_DropDown->changed.add({this, &DetailsWidget::OnChanged}); }
    void OnShow(bool) override
    {
        std::vector<eng::DropDownOption> options;
        for (const LocalizedTermId& name : m_Names)
            options.emplace_back().text = name.GetTranslation();
        m_DropDown->setOptions(std::move(options));
        const auto* chosen = std::ranges::find(Choices, Service<IPerformanceService>().ChosenDetails());
        m_DropDown->setSilently(static_cast<int>(chosen - Choices.begin()));
    }
    void OnChanged(int index)
    {
        Service<IPerformanceService>().ChooseDetails(Choices[static_cast<size_t>(index)]);
    }
};

} // namespace Corvane
