#pragma once

#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/OwnTiles.h"

namespace Corvane {

/// A part of the shop: tiles of all its products that are on show. Without any it hides.
class ShopGroupWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ShopGroupWidget, ScreenWidget)
    FIELD(std::vector<ShopProductSettingsId>, ShopProducts); // in this order
    FIELD(eng::Handle<eng::Object>, m_ShopProductContent);
    FIELD(eng::Handle<ShopProductWidget>, m_ShopProductWidget); // what usual tiles are copies of

public:
    /// `standIns`: further ones that have their place here while these can't be had.
    void SetProducts(
        std::vector<ShopProductSettingsId> products, std::vector<ShopProductSettingsId> standIns = {});
    bool Sells(const ShopProductSettingsId& product) const
    {
        return std::ranges::count(ShopProducts, product) + std::ranges::count(m_StandIns, product) > 0;
    }

private:
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override { return LoadAndShow(); }
    std::vector<ShopProductSettingsId> GetOffered() const;
    void Show(std::vector<ShopProductSettingsId> offered);
    void OnProductsChanged();
    eng::Task<> LoadAndShow(); // at once, unless a product brings a tile that isn't loaded yet

    const IPurchaseService* m_PurchaseService = nullptr;
    std::vector<ShopProductSettingsId> m_Shown, m_StandIns;
    OwnTiles<ShopProductWidget> m_Tiles;
};

} // namespace Corvane
