#include "inventory/widgets/CurrencyCounterWidget.h"
#include "inventory/widgets/PersistentPanelSettings.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

/// The counters at the top of a page. The settings say which currencies each page needs.
class PersistentTopPanel final : public ScreenWidget {
    DESCRIBED(PersistentTopPanel, ScreenWidget)
    FIELD(std::vector<eng::Handle<CurrencyCounterWidget>>, m_CurrencyWidgets); // from the right edge on

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const std::vector<ItemSettingsID>& items
            = Settings<PersistentPanelSettings>().GetResources(Service<ISceneryService>().GetTopScenery());
        for (size_t i = 0; i < m_CurrencyWidgets.size(); ++i) {
            m_CurrencyWidgets[i]->object().setActive(i < items.size());
            if (i < items.size())
                m_CurrencyWidgets[i]->SetItem(items[i]);
        }
        return eng::finished();
    }
};

} // namespace Corvane
