#include "quests/UserLevelSettings.h"

#include "settings/CheckedClass.h"

#include <algorithm>
#include <set>

namespace Corvane {

namespace {

const CheckedClass<UserLevelSettings> Checked([](const UserLevelSettings& levels) {
    Mistakes mistakes;
    const auto& table = levels.m_XpToLevelCumulative;
    const auto fall = std::ranges::adjacent_find(table, std::ranges::greater_equal());
    if (fall != table.end())
        mistakes.push_back("has an m_XpToLevelCumulative that doesn't rise from " + std::to_string(*fall)
            + " to " + std::to_string(*(fall + 1)));
    std::set<int> known;
    for (const UserLevelReward& reward : levels.m_Rewards)
        if (!known.insert(reward.Level).second)
            mistakes.push_back("has two entries in m_Rewards for level " + std::to_string(reward.Level));
    return mistakes;
});

} // namespace

int UserLevelSettings::CalculateLevel(int experience) const
{
    const auto next = std::ranges::upper_bound(m_XpToLevelCumulative, experience);
    return std::min(static_cast<int>(next - m_XpToLevelCumulative.begin()), GetMaxLevel());
}

int UserLevelSettings::GetAbsoluteXpForLevel(int level) const
{
    if (level <= 0 || m_XpToLevelCumulative.empty())
        return 0;
    return m_XpToLevelCumulative[std::min(static_cast<size_t>(level), m_XpToLevelCumulative.size()) - 1];
}

const ItemList& UserLevelSettings::GetRewardsByLevel(int level) const
{
    const auto reward = std::ranges::find(m_Rewards, level, &UserLevelReward::Level);
    return reward == m_Rewards.end() ? m_DefaultRewards : reward->Rewards;
}

} // namespace Corvane
