#include "cards/screens/UnitAttributeWidget.h"

#include "abilities/attributes/AttackAttributeSetting.h"
#include "core/ui/ImageExtensions.h"
#include "engine/text/PlayerFormat.h"

namespace Corvane {

namespace {

/// Whole numbers, unless it is so small that they would hide it: "+4", "+0.5", "+0.01".
std::string BonusText(double bonus)
{
    if (bonus >= 1)
        return "+" + eng::countForPlayer(bonus);
    const auto digits = static_cast<size_t>(std::ceil(-std::log10(bonus)));
    return "+" + eng::formatForPlayer("{0:0." + std::string(digits, '#') + "}", bonus);
}

std::string GainText(const AttributeSettings& kind, double gain, bool isPercentage)
{
    constexpr double Wide = 10; // from here on the ends of a range gain differently
    if (isPercentage)
        return eng::percentForPlayer(BonusText(gain * 100));
    return gain >= Wide && eng::as<const AttackAttributeSetting>(&kind) ? "+" + kind.FormatData(gain, 1, {})
                                                                        : BonusText(gain);
}

} // namespace

void UnitAttributeWidget::SetData(
    const AttributeSettingId& attribute, double now, double next, std::string note)
{
    constexpr double LeastBonus = 0.001;
    m_Attribute = attribute;
    m_Note = std::move(note);
    const AttributeSettings& kind = *attribute;
    m_HasUpgrade = next - now >= LeastBonus;
    if (m_AttrName)
        m_AttrName->SetText(kind.Description.GetTranslation());
    const std::string value = kind.FormatData(now, 1, {});
    m_Value->SetText(value.substr(value.find_first_not_of("+-")));
    m_ValueLevelUp->SetText(m_HasUpgrade ? GainText(kind, next - now, value.ends_with('%')) : "");
    eng::detach(LoadSprite(m_Icon, kind.MainIcon));
}

TooltipScreenSceneryData UnitAttributeWidget::Explain() const
{
    TooltipScreenSceneryData told;
    if (!m_Attribute.IsValid())
        return told;
    told.Icon = m_Attribute->MainIcon;
    told.Title = m_Value->GetText();
    told.Text = m_Attribute->LongDescription.GetTranslation();
    if (!m_Note.empty())
        told.Text += "\n" + m_Note;
    if (m_HasUpgrade && !m_NextText.GetTerm().empty())
        told.Text += "\n" + m_NextText.GetTranslationFormatted(m_ValueLevelUp->GetText());
    return told;
}

} // namespace Corvane
