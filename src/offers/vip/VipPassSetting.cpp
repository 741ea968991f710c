#include "offers/vip/VipPassSetting.h"

#include "framework/ITimeCondition.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const OwnMembers<VipPassSetting> Own{"m_InventorySource"};
const CheckedClass<VipPassSetting> Checked([](const VipPassSetting& pass) {
    Mistakes mistakes;
    if (!dynamic_cast<const ITimeCondition*>(pass.ResetTimeCondition.get()))
        mistakes.emplace_back("ends, but its ResetTimeCondition names no time");
    if (pass.m_DailyRewardResetTimeCondition
        && !dynamic_cast<const ITimeCondition*>(pass.m_DailyRewardResetTimeCondition.get()))
        mistakes.emplace_back("has a m_DailyRewardResetTimeCondition that names no time");
    if (pass.m_FeatureIcons.size() != pass.m_FeatureDescriptions.size())
        mistakes.emplace_back("needs an icon for each of its m_FeatureDescriptions");
    return mistakes;
});

} // namespace

eng::DateTime VipPassSetting::GetEndTime(eng::DateTime utcNow, const IContext& context) const
{
    return dynamic_cast<const ITimeCondition&>(*ResetTimeCondition).GetWindow(utcNow, context).End;
}

eng::DateTime VipPassSetting::GetNextDay(eng::DateTime utcNow, const IContext& context) const
{
    return EndOfDay(m_DailyRewardResetTimeCondition.get(), utcNow, context);
}

std::string VipPassSetting::DescribeFeature(size_t line) const
{
    return line < m_FeatureValues.size()
        ? m_FeatureDescriptions[line].GetTranslationFormatted(m_FeatureValues[line])
        : m_FeatureDescriptions[line].GetTranslation();
}

} // namespace Corvane
