#include "offers/passes/DailyRewardPassSetting.h"

#include <algorithm>

namespace Corvane {

std::vector<std::string> DailyRewardPassSetting::GetMistakes() const
{
    constexpr size_t MostDays = 32, MostColumns = 4; // that saved games have room for
    size_t columns = m_PaidRewards.size();
    for (const DailyRewardPassTier& day : m_Tiers)
        columns = std::max(columns, day.RewardSlots.size());
    std::vector<std::string> mistakes;
    if (m_Tiers.size() > MostDays || columns > MostColumns)
        mistakes.emplace_back("has more than 32 days, or 4 columns");
    if (m_TimeBetweenTiers <= eng::TimeSpan())
        mistakes.emplace_back("has days that take no time");
    return mistakes;
}

} // namespace Corvane
