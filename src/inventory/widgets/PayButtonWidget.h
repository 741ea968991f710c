#pragma once

#include "core/Lifecycle.h"
#include "engine/ui/Block.h"
#include "inventory/widgets/PricePart.h"
#include "shop/IPurchaseService.h"
#include "ui/tooltips/ExplainedWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A button with a price on it: items, or what a product costs. What is paid for is given in the step that
/// takes the price, never afterwards. A price that the player lacks the items for is red, and leads to where
/// they are sold.
class PayButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PayButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_PriceIcon);
    FIELD(eng::Handle<TextHandler>, m_PriceText);
    FIELD(std::vector<PricePart>, m_MoreParts); // for as many a price can show beside the first
    FIELD(eng::Colour, m_HasCurrencyColor) = eng::rgb(0xFFFBF0);
    FIELD(eng::Colour, m_MissingCurrencyColor) = eng::rgb(0xFF9B85);
    FIELD(eng::Handle<eng::Block>, m_Face); // night for what the player can't pay yet, sky for what's free
    FIELD(eng::Hue, m_Hue); // of the face, unless the price has its own; empty: as the template has it
    FIELD(ShopProductSettingsId, m_Product); // empty while the price is items
    FIELD(bool, m_ShowsSoldOut) = true; // and when it's back; otherwise the button hides
    FIELD(eng::Handle<ExplainedWidget>, m_SoldOutExplanation); // for a tap then; none: when there is more

public:
    /// An empty price hides the button. Once the player has agreed to it, `pay` takes it, and gives `what` it
    /// is for.
    void SetPrice(const InventoryItemCreateData& price, const std::string& what, const eng::Callback<>& pay);
    /// Buys that product at its present price. One that isn't for sale, or an empty id, hides the button.
    void SetProduct(const ShopProductSettingsId& product);
    /// From now on, whatever the product is. Of it, a price in items only heeds when to ask.
    void SetUse(const ProductUse& use) { m_Use = use; }
    /// A product was bought, and the screens of its purchase have closed: now the player can be shown more.
    eng::Notice<> Bought;

    void Initialize(IContext& context) override;

private:
    void OnShow(bool isOnTop) override;
    void OnUpdate(float time, bool isTopScreen) override;
    void OnItemsChanged() { m_IsStale = true; }
    void OnClicked();
    void OnRefused();
    void Refresh();
    void ShowItems();
    void ShowProduct();
    using Label = IPurchaseService::PriceLabel;
    void ShowLabels(const std::vector<Label>& labels, bool canPay, const eng::Hue& hue);
    eng::Task<> AskAndPay();
    eng::Task<> Buy();

    IPurchaseService* m_PurchaseService = nullptr;
    InventoryItemCreateData m_Price;
    std::string m_What; // it pays for
    eng::Callback<> m_Pay; // takes it
    ProductUse m_Use;
    int m_Changes = 0; // of products, when it was last refreshed
    InventoryItemCreateData m_Missing; // of the price
    bool m_IsStale = false; // the player has more or less than it shows
    bool m_IsSoldOut = false; // for a while
    double m_VideoLookAt = 0; // real time to ask again for one that has to load; 0: none is wanted
};

} // namespace Corvane
