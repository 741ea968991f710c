#include "cards/CharacterSetting.h"

#include "abilities/attributes/AttributeSettings.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<CharacterSetting> Signed(NumberRange::AnySign, {"SortIndex"});
const NeededMembers<CharacterSetting> Needed{"m_Template", "m_ElementSettingId", "m_Description"};

} // namespace

std::string CharacterSetting::GetDescription() const
{
    return m_TooltipDescription.HasValidTermId()
        ? m_TooltipDescription.GetTranslation()
        : m_Description.GetTranslation() + "\n" + GetSkillDescription();
}

std::string CharacterSetting::GetSkillDescription() const
{
    const ItemAttributes& attributes = m_AttributeProviderSetting.Attributes;
    if (attributes.empty() || !m_OverridedPowerDescription.HasValidTermId())
        return {};
    const AttributeSettings& first = *attributes.front().Sid;
    return m_OverridedPowerDescription.GetTranslationFormatted(
        first.FormatData(first.GetDisplayPower(attributes.front().V), 1, {}));
}

} // namespace Corvane
