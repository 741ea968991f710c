#include "cards/screens/UnitAttributeWidget.h"

#include "abilities/attributes/AttributeSettings.h"
#include "abilities/attributes/DescribeGain.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void UnitAttributeWidget::SetData(
    const AttributeSettingId& attribute, double now, double next, FigureNote note)
{
    constexpr double LeastBonus = 0.001;
    m_Attribute = attribute;
    m_Note = std::move(note.Text);
    const AttributeSettings& kind = *attribute;
    m_HasUpgrade = next - now >= LeastBonus;
    if (m_AttrName)
        m_AttrName->SetText(kind.Description.GetTranslation());
    const std::string value = kind.FormatData(now, 1, {});
    m_Number = value.substr(value.find_first_not_of("+-"));
    m_Value->SetText(note.Below.empty() ? m_Number : m_Number + "\n<size=61%>" + note.Below + "</size>");
    m_ValueLevelUp->SetText(m_HasUpgrade ? DescribeGain(kind, now, next) : "");
    eng::detach(LoadSprite(m_Icon, kind.MainIcon));
}

TooltipScreenSceneryData UnitAttributeWidget::Explain() const
{
    TooltipScreenSceneryData told;
    if (!m_Attribute.IsValid())
        return told;
    told.Icon = m_Attribute->MainIcon;
    told.Title = m_Number;
    told.Text = m_Attribute->LongDescription.GetTranslation();
    if (!m_Note.empty())
        told.Text += "\n" + m_Note;
    if (m_HasUpgrade && !m_NextText.GetTerm().empty())
        told.Text += "\n" + m_NextText.GetTranslationFormatted(m_ValueLevelUp->GetText());
    return told;
}

} // namespace Corvane
