#include "cards/screens/UpgradeResourcesWidget.h"

#include "cards/BaseUnitSetting.h"
#include "cards/CardUpgradeSettings.h"
#include "cards/screens/ElementFuseItemWidget.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void UpgradeResourcesWidget::Initialize(IContext&)
{
    for (const eng::Handle<ElementFuseItemWidget>& resource : m_Resources)
        resource->Clicked.add({this, &UpgradeResourcesWidget::OpenFusion});
}

void UpgradeResourcesWidget::Show(const UnitSettingId& unit)
{
    const auto& settings = Settings<CardUpgradeSettings>();
    std::vector<ItemSettingsID> currencies;
    for (const CardUpgradeCurrencies* set :
        {settings.GetElementCurrencies(unit->m_ElementType), &settings.Universal})
        if (set)
            currencies.insert(currencies.end(), {set->Tier1, set->Tier2, set->Tier3});
    for (size_t i = 0; i < m_Resources.size(); ++i) {
        m_Resources[i]->object().setActive(i < currencies.size());
        if (i < currencies.size())
            m_Resources[i]->SetData(
                currencies[i], Service<IInventoryController>().GetItemsCountByID(currencies[i]));
    }
}

void UpgradeResourcesWidget::OpenFusion(ElementFuseItemWidget& resource)
{
    Service<ISceneryService>().Show(m_FusionScenery, {FusionSource(resource.Currency())});
}

} // namespace Corvane
