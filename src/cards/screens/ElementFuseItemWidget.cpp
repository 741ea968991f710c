#include "cards/screens/ElementFuseItemWidget.h"

#include "core/ui/ImageExtensions.h"
#include "inventory/ItemSettings.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

void ElementFuseItemWidget::created()
{
    if (m_Button)
        m_Button->SetListener({this, &ElementFuseItemWidget::OnClicked});
}

void ElementFuseItemWidget::SetData(const ItemSettingsID& currency, int count)
{
    m_Currency = currency;
    m_Count->SetText(FlyOverDamageFormatter::Format(count), m_EnoughColour);
    eng::detach(LoadSprite(m_Icon, currency->ItemIcon()));
    if (m_Name)
        m_Name->SetText(currency->GetItemName());
}

} // namespace Corvane
