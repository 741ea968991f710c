#include "inventory/widgets/PayButtonWidget.h"

#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/LackingItem.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/widgets/SpendingButton.h"

namespace Corvane {

void PayButtonWidget::Initialize(IContext& context)
{
    m_PurchaseService = context.Services().Require<IPurchaseService>();
    m_Button->SetListener({this, &PayButtonWidget::OnClicked});
    m_Button->Refused.add({this, &PayButtonWidget::OnRefused});
    m_Button->object().getOrAdd<SpendingButton>();
}

void PayButtonWidget::OnShow(bool)
{
    Follow(InventoryMessages::ITEM_CHANGE, {this, &PayButtonWidget::OnItemsChanged});
    Refresh();
}

void PayButtonWidget::SetPrice(
    const InventoryItemCreateData& price, const std::string& what, const eng::Callback<>& pay)
{
    m_Product = {};
    m_Price = price;
    m_What = what;
    m_Pay = pay;
    object().setActive(!price.Sid.IsEmpty());
    Refresh();
}

void PayButtonWidget::SetProduct(const ShopProductSettingsId& product)
{
    m_Product = product;
    m_Price = {};
    object().setActive(!product.IsEmpty());
    Refresh();
}

void PayButtonWidget::Refresh()
{
    m_IsStale = m_IsSoldOut = false;
    m_Changes = m_PurchaseService->CountChanges();
    m_VideoLookAt = 0;
    if (!m_Product.IsEmpty())
        ShowProduct();
    else if (!m_Price.Sid.IsEmpty())
        ShowItems();
}

void PayButtonWidget::ShowItems()
{
    ShowLabels({Label(m_Price)}, Service<IInventoryController>().HasEnoughItems({m_Price}), m_Hue);
}

void PayButtonWidget::ShowProduct()
{
    m_IsSoldOut = m_PurchaseService->GetNumberOfPriceTiers(m_Product).IsSoldOut();
    const ShopProductPriceTier* tier = m_PurchaseService->GetPriceInfo(m_Product);
    const bool isSold = tier && (m_ShowsSoldOut || !m_IsSoldOut);
    object().setActive(isSold);
    if (!isSold)
        return;
    const bool canBuy = m_PurchaseService->CanBuyProduct(m_Product).Tier != nullptr;
    const bool isInsteadOfVideo = m_Product->m_HasPreferredPriceTier && !m_Product->IsPreferred(*tier)
        && m_Product->m_PreferredPriceTier.NeedsVideo();
    const bool wantsVideo = isInsteadOfVideo || (tier->NeedsVideo() && !canBuy && !m_IsSoldOut);
    m_VideoLookAt = wantsVideo ? eng::sinceStart() + 1 : 0;
    const eng::Hue& own = tier->Background.toText().empty() ? m_Hue : tier->Background;
    ShowLabels(m_PurchaseService->GetPriceLabels(m_Product), canBuy,
        tier->PriceType() == PriceType::Free ? "sky" : own);
}

void PayButtonWidget::ShowLabels(const std::vector<Label>& labels, bool canPay, const eng::Hue& hue)
{
    ItemList items;
    for (const Label& label : labels)
        if (!label.Item.Sid.IsEmpty())
            items.push_back(label.Item);
    m_Missing = Service<IInventoryController>().GetMissingItem(items);
    std::vector<PricePart> parts = m_MoreParts;
    parts.insert(parts.begin(), {m_PriceIcon, m_PriceText});
    ShowPrice(parts, labels);
    for (size_t i = 0; i < std::min(parts.size(), labels.size()); ++i) {
        const InventoryItemCreateData& item = labels[i].Item;
        const bool isMissing = !item.Sid.IsEmpty() && !Service<IInventoryController>().HasEnoughItems({item});
        parts[i].Text->SetColor(isMissing ? m_MissingCurrencyColor : m_HasCurrencyColor);
    }
    m_Button->setInteractable(canPay || !m_Missing.Sid.IsEmpty());
    if (m_Face)
        m_Face->setHue(m_Missing.Sid.IsEmpty() ? hue : "night");
}

void PayButtonWidget::OnUpdate(float, bool)
{
    const bool haveProductsChanged = m_Changes != m_PurchaseService->CountChanges();
    if (m_IsStale || haveProductsChanged || (m_VideoLookAt > 0 && eng::sinceStart() >= m_VideoLookAt))
        Refresh();
    if (m_IsSoldOut && object().isOn()
        && m_PurchaseService->GetPriceLabel(m_Product).Text != m_PriceText->GetText())
        Refresh(); // it counts down
}

void PayButtonWidget::OnClicked()
{
    if (!m_Missing.Sid.IsEmpty())
        LeadToMore(Context(), m_Missing, object());
    else if (!m_Product.IsEmpty())
        eng::detach(Buy());
    else if (m_Pay) // the screen may have failed before it gave a price
        eng::detach(AskAndPay());
}

void PayButtonWidget::OnRefused()
{
    if (m_IsSoldOut && m_SoldOutExplanation)
        m_SoldOutExplanation->ShowExplanation();
    else if (m_IsSoldOut && m_PurchaseService->CanBuyProduct(m_Product).ResetTime != eng::DateTime::min())
        Service<IFlyOverManager>().Hint(LocalizedTermId("SHOP_SOLD_OUT")
                .GetTranslationFormatted(m_PurchaseService->GetPriceLabel(m_Product).Text));
}

eng::Task<> PayButtonWidget::AskAndPay()
{
    const eng::Callback<> pay = m_Pay;
    if (co_await m_PurchaseService->Confirm({m_Price}, m_What, m_Use.Asks) && !pay.isGone())
        pay();
}

eng::Task<> PayButtonWidget::Buy()
{
    const eng::Handle<PayButtonWidget> self(this);
    const PurchaseStatus status = co_await m_PurchaseService->BuyShopProduct(m_Product, m_Use);
    if (self && status == PurchaseStatus::Success)
        Bought.tell();
}

} // namespace Corvane
