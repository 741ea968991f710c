#include "framework/IContext.h"
#include "inventory/widgets/PricePart.h"
#include "shop/PurchaseScreens.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows a product again before it is paid for. Every way to close it but the price's button means no.
class BuyShopProductScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BuyShopProductScreen, SimpleScreen)
    FIELD(eng::Handle<ShopProductWidget>, m_Widget);
    FIELD(eng::Handle<eng::Object>, m_Picture); // of what brings no items
    FIELD(eng::Handle<GuiButton>, m_BuyButton);
    FIELD(std::vector<PricePart>, m_PriceParts);
    std::shared_ptr<PurchaseQuestion> m_Question;

    void Initialize(IContext&) override { m_BuyButton->SetListener({this, &BuyShopProductScreen::OnBuy}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Question = dataDelivery.Require<PurchaseQuestion>()->shared_from_this();
        m_Widget->SetProduct(m_Question->Product, m_Question->Use);
        m_Picture->setActive(m_Question->Use.Items.empty() && m_Question->Product->GetRewards().empty());
        ShowPrice(m_PriceParts, m_Question->Price);
        return eng::finished();
    }

    void OnBuy() { m_Question->Buys = true; }
};

} // namespace Corvane
