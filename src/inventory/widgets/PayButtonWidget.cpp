#include "inventory/widgets/PayButtonWidget.h"

#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

void PayButtonWidget::Initialize(IContext& context)
{
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_PurchaseService = context.Services().Require<IPurchaseService>();
    m_PurchaseService->ProductsChanged.add({this, &PayButtonWidget::ShowProduct});
    m_Button->SetListener({this, &PayButtonWidget::OnClicked});
}

void PayButtonWidget::SetPrice(const InventoryItemCreateData& price, const InventorySource& source)
{
    m_Product = {};
    m_Price = price;
    m_Source = source;
    object().setActive(!price.Sid.IsEmpty());
    if (price.Sid.IsEmpty())
        return;
    ShowLabel({price.Sid->ItemIcon(), std::to_string(price.Count)});
    m_Button->setInteractable(m_InventoryController->HasEnoughItems({price}));
}

void PayButtonWidget::SetProduct(const ShopProductSettingsId& product)
{
    m_Product = product;
    object().setActive(!product.IsEmpty());
    ShowProduct();
}

void PayButtonWidget::ShowProduct()
{
    if (m_Product.IsEmpty())
        return;
    const PriceTierProgress progress = m_PurchaseService->GetNumberOfPriceTiers(m_Product);
    const bool isSoldOut = progress.Count > 0 && progress.Bought >= progress.Count;
    const bool isSold = m_PurchaseService->GetPriceInfo(m_Product) && (m_ShowsSoldOut || !isSoldOut);
    object().setActive(isSold);
    if (!isSold)
        return;
    ShowLabel(m_PurchaseService->GetPriceLabel(m_Product));
    m_Button->setInteractable(m_PurchaseService->CanBuyProduct(m_Product).Tier != nullptr);
}

void PayButtonWidget::ShowLabel(const IPurchaseService::PriceLabel& label)
{
    m_PriceText->SetText(label.Text);
    m_PriceIcon->object().setActive(!label.Icon.isEmpty());
    eng::detach(LoadSprite(m_PriceIcon, label.Icon));
}

void PayButtonWidget::OnClicked()
{
    if (!m_Product.IsEmpty())
        eng::detach(Buy());
    else if (m_InventoryController->Consume({m_Price}, SaveUser::Now, m_Source))
        Paid.tell();
}

eng::Task<> PayButtonWidget::Buy()
{
    const eng::Handle<PayButtonWidget> self(this);
    const PurchaseStatus status = co_await m_PurchaseService->BuyShopProduct(m_Product);
    if (self && status == PurchaseStatus::Success)
        Paid.tell();
}

} // namespace Corvane
