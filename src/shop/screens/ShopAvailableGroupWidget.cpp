#include "shop/screens/ShopGroupWidget.h"

namespace Corvane {

/// Products that stand in for each other: the first that can be bought now is shown, or is on its way. When
/// there is none, it's the last one on offer.
struct ShopProductRow {
    DESCRIBED(ShopProductRow)
    FIELD(std::vector<ShopProductSettingsId>, ShopProducts);
};

/// Fills a part of the shop with one product from each row. Rows without any on offer are left out.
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
            std::vector<ShopProductSettingsId> offered = row.ShopProducts;
            std::erase_if(
                offered, [&](const ShopProductSettingsId& product) { return !shop.IsOffered(product); });
            if (offered.empty())
                continue;
            const auto first = std::ranges::find_if(offered, [&](const ShopProductSettingsId& product) {
                return shop.CanBuyProduct(product, IPurchaseService::Videos::Assumed).Tier
                    || shop.IsUnderWay(product);
            });
            shown.push_back(first == offered.end() ? offered.back() : *first);
        }
        m_Group->SetProducts(std::move(shown), std::move(all));
    }
};

} // namespace Corvane
