#include "offers/passes/DailyRewardPassSetting.h"

#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {

namespace {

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
    for (const DailyRewardPassTier& day : calendar.m_Tiers)
        if (std::ranges::all_of(day.RewardSlots, [](const auto& slot) { return slot.Rewards.empty(); }))
            mistakes.emplace_back("has a day without Rewards");
    return mistakes;
});

} // namespace

} // namespace Corvane
