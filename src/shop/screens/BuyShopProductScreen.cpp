#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "shop/PurchaseScreens.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows a product again before it is paid for. Every way to close it but the price's button means no.
class BuyShopProductScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BuyShopProductScreen, SimpleScreen)
    FIELD(eng::Handle<ShopProductWidget>, m_Widget);
    FIELD(eng::Handle<GuiButton>, m_BuyButton);
    FIELD(eng::Handle<eng::Image>, m_PriceIcon);
    FIELD(eng::Handle<TextHandler>, m_PriceText);
    std::shared_ptr<PurchaseQuestion> m_Question;

    void Initialize(IContext&) override { m_BuyButton->SetListener({this, &BuyShopProductScreen::OnBuy}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Question = dataDelivery.Require<PurchaseQuestion>()->shared_from_this();
        m_Widget->SetProduct(m_Question->Product);
        const IPurchaseService::PriceLabel price
            = Service<IPurchaseService>().GetPriceLabel(m_Question->Product);
        m_PriceText->SetText(price.Text);
        m_PriceIcon->object().setActive(!price.Icon.isEmpty());
        return LoadSprite(m_PriceIcon, price.Icon);
    }

    void OnBuy() { m_Question->Buys = true; }
};

} // namespace Corvane
