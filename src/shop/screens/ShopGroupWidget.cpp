#include "shop/screens/ShopGroupWidget.h"

#include "framework/IContext.h"

namespace Corvane {

namespace {

std::vector<eng::AssetAddress> OwnTilesOf(const std::vector<ShopProductSettingsId>& products)
{
    std::vector<eng::AssetAddress> tiles;
    std::ranges::transform(products, std::back_inserter(tiles),
        [](const ShopProductSettingsId& product) { return product->m_ShopWidget; });
    return tiles;
}

} // namespace

void ShopGroupWidget::Initialize(IContext& context)
{
    m_PurchaseService = context.Services().Require<IPurchaseService>();
}

void ShopGroupWidget::OnShow(bool)
{
    Follow(Service<IPurchaseService>().ProductsChanged, {this, &ShopGroupWidget::OnProductsChanged});
}

void ShopGroupWidget::SetProducts(
    std::vector<ShopProductSettingsId> products, std::vector<ShopProductSettingsId> standIns)
{
    ShopProducts = std::move(products);
    m_StandIns = std::move(standIns);
    eng::detach(LoadAndShow());
}

eng::Task<> ShopGroupWidget::LoadAndShow()
{
    for (const std::vector<ShopProductSettingsId>& products : {ShopProducts, m_StandIns})
        co_await m_Tiles.Load(OwnTilesOf(products), eng::life(*this));
    Show(GetOffered());
}

std::vector<ShopProductSettingsId> ShopGroupWidget::GetOffered() const
{
    std::vector<ShopProductSettingsId> offered = ShopProducts;
    std::erase_if(offered,
        [this](const ShopProductSettingsId& product) { return !m_PurchaseService->IsOffered(product); });
    return offered;
}

/// The store has opened, or something else is to be had now. Tiles that stay follow their products.
void ShopGroupWidget::OnProductsChanged()
{
    if (std::vector<ShopProductSettingsId> offered = GetOffered(); offered != m_Shown)
        Show(std::move(offered));
}

void ShopGroupWidget::Show(std::vector<ShopProductSettingsId> offered)
{
    m_Shown = std::move(offered);
    object().setActive(!m_Shown.empty());
    const std::vector<ShopProductWidget*> tiles
        = m_Tiles.Populate(*m_ShopProductContent, *m_ShopProductWidget, OwnTilesOf(m_Shown), Widgets());
    const bool isAnyReduced = std::ranges::any_of(m_Shown, [](const ShopProductSettingsId& product) {
        return product->ShowPriceOffPercentage || product->ShowSmartChoice;
    });
    for (size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->object().setName(m_Shown[i]->GetName());
        tiles[i]->SetProduct(m_Shown[i]);
        if (isAnyReduced)
            tiles[i]->HideBestValue(); // it was that at the usual prices
    }
}

} // namespace Corvane
