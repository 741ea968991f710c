#include "inventory/widgets/PayButtonWidget.h"

#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

void PayButtonWidget::Initialize(IContext& context)
{
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_Button->SetListener({this, &PayButtonWidget::OnClicked});
}

void PayButtonWidget::SetPrice(const InventoryItemCreateData& price, const InventorySource& source)
{
    m_Price = price;
    m_Source = source;
    object().setActive(!price.Sid.IsEmpty());
    if (price.Sid.IsEmpty())
        return;
    m_PriceText->SetText(std::to_string(price.Count));
    eng::detach(LoadSprite(m_PriceIcon, price.Sid->ItemIcon()));
    m_Button->setInteractable(m_InventoryController->HasEnoughItems({price}));
}

void PayButtonWidget::OnClicked()
{
    if (m_InventoryController->Consume({m_Price}, SaveUser::Now, m_Source))
        Paid.tell();
}

} // namespace Corvane
