#include "framework/IContext.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/widgets/PricePart.h"
#include "shop/PurchaseScreens.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/OwnTiles.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/SpendingButton.h"

namespace Corvane {

/// Shows a product again before it is paid for, perhaps in a way of its own. Every way to close it but the
/// price's button means no.
class BuyShopProductScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BuyShopProductScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Goods); // around the next one
    FIELD(eng::Handle<ShopProductWidget>, m_Widget); // what each product is shown in that has none of its own
    FIELD(eng::Handle<eng::Object>, m_Picture); // of what brings no items
    FIELD(eng::Handle<GuiButton>, m_BuyButton);
    FIELD(std::vector<PricePart>, m_PriceParts);
    std::shared_ptr<PurchaseQuestion> m_Question;
    OwnTiles<ShopProductWidget> m_Widgets;

    void Initialize(IContext&) override
    {
        m_BuyButton->object().getOrAdd<SpendingButton>();
        m_BuyButton->SetListener({this, &BuyShopProductScreen::OnBuy});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Question = dataDelivery.Require<PurchaseQuestion>()->shared_from_this();
        const std::vector own{m_Question->Product->m_ScreenWidget};
        co_await m_Widgets.Load(own, eng::life(*this));
        m_Widgets.Populate(*m_Goods, *m_Widget, own, Widgets())
            .front()
            ->SetProduct(m_Question->Product, GetExplainedUse());
        m_Picture->setActive(m_Question->Use.Items.empty() && m_Question->Product->GetRewards().empty());
        ShowPrice(m_PriceParts, m_Question->Price);
    }

    /// Tickets, deeds and the like don't look like what they are for: they say it, unless the shop does.
    ProductUse GetExplainedUse() const
    {
        ProductUse use = m_Question->Use;
        const ItemList things = use.Items.empty() ? m_Question->Product->GetRewards() : use.Items;
        if (use.Description.empty() && !m_Question->Product->HasDescription && things.size() == 1)
            if (const auto* thing = dynamic_cast<const CurrencySettings*>(&*things.front().Sid))
                use.Description = thing->GetDescription();
        return use;
    }
    void OnBuy() { m_Question->Buys = true; }
};

} // namespace Corvane
