#include "offers/passes/BattlePassSetting.h"

#include "framework/ITimeCondition.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<BattlePassVendorSetting> Checked([](const BattlePassVendorSetting& seasons) {
    Mistakes mistakes;
    if (seasons.TimeCondition && !dynamic_cast<const ITimeCondition*>(seasons.TimeCondition.get()))
        mistakes.emplace_back("has a TimeCondition that names no time");
    if (seasons.m_LevelDatas.empty() || !seasons.m_Counts)
        mistakes.emplace_back("has no levels, or nothing that counts for them");
    if (seasons.m_Counts && seasons.m_Counts->IsMeasured() && seasons.ManualReset)
        mistakes.emplace_back("may begin anew, but all that it measures would count again at once");
    if (seasons.m_BattlePasses.size() != 2)
        mistakes.push_back(
            "has " + std::to_string(seasons.m_BattlePasses.size()) + " passes: its page shows two");
    for (const BattlePassSettingId& pass : seasons.m_BattlePasses)
        if (pass->m_Rewards.size() != seasons.m_LevelDatas.size())
            mistakes.push_back("has " + std::to_string(seasons.m_LevelDatas.size()) + " levels, but "
                + pass->GetName() + " has " + std::to_string(pass->m_Rewards.size()) + " rewards");
    return mistakes;
});

} // namespace

} // namespace Corvane
