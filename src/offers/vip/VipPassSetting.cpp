#include "offers/vip/VipPassSetting.h"

#include "framework/ITimeCondition.h"

namespace Corvane {

eng::DateTime VipPassSetting::GetEndTime(eng::DateTime utcNow, const IContext& context) const
{
    return dynamic_cast<const ITimeCondition&>(*ResetTimeCondition).GetWindow(utcNow, context).End;
}

std::vector<std::string> VipPassSetting::GetMistakes() const
{
    std::vector<std::string> mistakes;
    if (!dynamic_cast<const ITimeCondition*>(ResetTimeCondition.get()))
        mistakes.emplace_back("ends, but its ResetTimeCondition names no time");
    if (m_FeatureIcons.size() != m_FeatureDescriptions.size())
        mistakes.emplace_back("needs an icon for each of its m_FeatureDescriptions");
    return mistakes;
}

} // namespace Corvane
