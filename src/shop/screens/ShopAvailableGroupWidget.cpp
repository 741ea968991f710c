#include "shop/screens/ShopGroupWidget.h"

namespace Corvane {

/// Products that stand in for each other: the first that can be bought now is shown.
struct ShopProductRow {
    DESCRIBED(ShopProductRow)
    FIELD(std::vector<ShopProductSettingsId>, ShopProducts);
};

/// Fills a part of the shop with one product from each row. Rows of which none can be had are left out.
class ShopAvailableGroupWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ShopAvailableGroupWidget, ScreenWidget)
    FIELD(eng::Handle<ShopGroupWidget>, m_Group);
    FIELD(std::vector<ShopProductRow>, m_ShopProductRows);
    const IPurchaseService* m_PurchaseService = nullptr;

    void Initialize(IContext& context) override
    {
        auto& purchases = context.Service<IPurchaseService>();
        purchases.ProductsChanged.add({this, &ShopAvailableGroupWidget::Refresh});
        m_PurchaseService = &purchases;
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        std::vector<ShopProductSettingsId> shown;
        for (const ShopProductRow& row : m_ShopProductRows) {
            const auto first = std::ranges::find_if(
                row.ShopProducts, [this](const ShopProductSettingsId& product) {
                    return m_PurchaseService->CanBuyProduct(product, IPurchaseService::Videos::Assumed).Tier;
                });
            if (first != row.ShopProducts.end())
                shown.push_back(*first);
        }
        m_Group->SetProducts(std::move(shown));
    }
};

} // namespace Corvane
