#include "castle/wall/WallAttributeWidget.h"

#include "abilities/attributes/DescribeGain.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void WallAttributeWidget::SetData(const AttributeSettings& attribute, double now, double next)
{
    eng::detach(LoadSprite(m_Icon, attribute.MainIcon));
    const std::string value = attribute.GetDescription(now, 1);
    m_Value->SetText(value.substr(value.starts_with('+') ? 1 : 0)); // that is for gains
    m_HasUpgrade = next > now;
    m_Gain->SetText(m_HasUpgrade ? DescribeGain(attribute, now, next) : "");
}

} // namespace Corvane
