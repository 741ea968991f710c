#include "castle/wall/WallAttributeWidget.h"

#include "core/ui/ImageExtensions.h"

namespace Corvane {

void WallAttributeWidget::SetData(const AttributeSettings& attribute, double now, double next)
{
    eng::detach(LoadSprite(m_Icon, attribute.MainIcon));
    m_Value->SetText(
        attribute.FormatData(now, 1, {.OnlyValue = true}) + " " + attribute.Description.GetTranslation());
    m_HasUpgrade = next > now;
    m_Gain->SetText(m_HasUpgrade ? attribute.FormatData(next - now, 1, {}) : "");
}

} // namespace Corvane
