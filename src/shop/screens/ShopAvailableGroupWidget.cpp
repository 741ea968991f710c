#include "shop/screens/ShopGroupWidget.h"

namespace Corvane {

/// Products that stand in for each other: the first that can be bought now is shown.
struct ShopProductRow {
    DESCRIBED(ShopProductRow)
    FIELD(std::vector<ShopProductSettingsId>, ShopProducts);
};

/// Fills a part of the shop with one product from each row. Rows of which none can be had are left out.
class ShopAvailableGroupWidget final : public ScreenWidget {
    DESCRIBED(ShopAvailableGroupWidget, ScreenWidget)
    FIELD(eng::Handle<ShopGroupWidget>, m_Group);
    FIELD(std::vector<ShopProductRow>, m_ShopProductRows);

    void OnShow(bool) override
    {
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &ShopAvailableGroupWidget::Refresh});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        const auto& shop = Service<IPurchaseService>();
        std::vector<ShopProductSettingsId> shown, all;
        for (const ShopProductRow& row : m_ShopProductRows) {
            std::ranges::copy(row.ShopProducts, std::back_inserter(all));
            const auto first
                = std::ranges::find_if(row.ShopProducts, [&shop](const ShopProductSettingsId& product) {
                      return shop.CanBuyProduct(product, IPurchaseService::Videos::Assumed).Tier;
                  });
            if (first != row.ShopProducts.end())
                shown.push_back(*first);
        }
        m_Group->SetProducts(std::move(shown), std::move(all));
    }
};

} // namespace Corvane
