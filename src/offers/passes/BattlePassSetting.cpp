#include "offers/passes/BattlePassSetting.h"

#include "framework/ITimeCondition.h"

namespace Corvane {

std::vector<std::string> BattlePassVendorSetting::GetMistakes() const
{
    std::vector<std::string> mistakes;
    if (TimeCondition && !dynamic_cast<const ITimeCondition*>(TimeCondition.get()))
        mistakes.emplace_back("has a TimeCondition that names no time");
    if (m_LevelDatas.empty() || !m_Counts)
        mistakes.emplace_back("has no levels, or nothing that counts for them");
    if (m_Counts && m_Counts->IsMeasured() && ManualReset)
        mistakes.emplace_back("may begin anew, but all that it measures would count again at once");
    if (m_BattlePasses.size() != 2)
        mistakes.push_back("has " + std::to_string(m_BattlePasses.size()) + " passes: its page shows two");
    for (const BattlePassSettingId& pass : m_BattlePasses)
        if (pass->m_Rewards.size() != m_LevelDatas.size())
            mistakes.push_back("has " + std::to_string(m_LevelDatas.size()) + " levels, but "
                + pass->GetName() + " has " + std::to_string(pass->m_Rewards.size()) + " rewards");
    return mistakes;
}

} // namespace Corvane
