#include "offers/passes/DailyRewardPassSetting.h"

#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {

namespace {

/// Also what everybody gets who pays for a day that he has missed.
bool HasFreeRewards(const DailyRewardPassSetting& calendar, const DailyRewardPassTier& day)
{
    const std::vector<PaidReward>& columns = calendar.m_PaidRewards;
    for (size_t i = 0; i < day.RewardSlots.size(); ++i)
        if (!day.RewardSlots[i].Rewards.empty() && (i >= columns.size() || columns[i].PaidItemId.IsEmpty()))
            return true;
    return false;
}

const CheckedClass<DailyRewardPassSetting> Checked([](const DailyRewardPassSetting& calendar) {
    constexpr size_t MostDays = 32, MostColumns = 4; // that saved games have room for
    size_t columns = calendar.m_PaidRewards.size();
    for (const DailyRewardPassTier& day : calendar.m_Tiers)
        columns = std::max(columns, day.RewardSlots.size());
    Mistakes mistakes;
    if (calendar.m_Tiers.size() > MostDays || columns > MostColumns)
        mistakes.emplace_back("has more than 32 days, or 4 columns");
    if (calendar.m_TimeBetweenTiers <= eng::TimeSpan())
        mistakes.emplace_back("has days that take no time");
    if (calendar.m_Tiers.empty())
        mistakes.emplace_back("has no m_Tiers: who buys a column gets nothing");
    for (size_t day = 0; day < calendar.m_Tiers.size(); ++day)
        if (!HasFreeRewards(calendar, calendar.m_Tiers[day]))
            mistakes.push_back("has no free Rewards in m_Tiers[" + std::to_string(day) + "]");
    return mistakes;
});

} // namespace

} // namespace Corvane
