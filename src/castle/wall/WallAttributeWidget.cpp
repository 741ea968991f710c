#include "castle/wall/WallAttributeWidget.h"

#include "abilities/attributes/DescribeGain.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

void WallAttributeWidget::SetData(
    const WallSkinSettingsId& wall, const AttributeSettingId& attribute, int level, int next)
{
    const auto& walls = Service<WallSkinService>();
    const double now = walls.GetAttributePower(wall, attribute, level),
                 then = walls.GetAttributePower(wall, attribute, next);
    eng::detach(LoadSprite(m_Icon, attribute->MainIcon));
    std::string value = attribute->GetDescription(now, 1);
    value = value.substr(value.starts_with('+') ? 1 : 0); // that is for gains
    const ItemAttributes bySkills = Service<WallSkillService>().GetAttributes(wall, level);
    const bool isTotal = std::ranges::find(bySkills, attribute, &ItemAttribute::Sid) != bySkills.end();
    m_Value->SetText(isTotal ? m_TotalTerm.GetTranslationFormatted(value) : value);
    m_HasUpgrade = then > now;
    m_Gain->SetText(m_HasUpgrade ? DescribeGain(*attribute, now, then) : "");
}

} // namespace Corvane
