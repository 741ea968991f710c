#include "abilities/bonus/RollRules.h"

#include "engine/base/Log.h"
#include "engine/base/Maths.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

#include <numeric>

namespace Corvane {

namespace {

const CheckedNumbers<RollRulesSetting> Signed(NumberRange::AnySign, {"m_Presets"});
const CheckedClass<RollRulesSetting> Checked([](const RollRulesSetting& rules) {
    Mistakes mistakes;
    if (rules.Type != RollRulesType::PerWave && rules.RulesPreset.size() > rules.m_Presets.size())
        mistakes.emplace_back("has more in RulesPreset than in m_Presets: the last ones never come");
    return mistakes;
});

std::vector<RollRules> WithCounts(const std::vector<int>& counts)
{
    std::vector<RollRules> rules(counts.size());
    for (size_t i = 0; i < counts.size(); ++i)
        rules[i].CurrencyCount = counts[i];
    return rules;
}

} // namespace

std::vector<RollRules> RollRulesSetting::GetWeights(int enemyCount) const
{
    std::vector<RollRules> rules(m_Presets.size());
    int remaining = enemyCount - UnusedCountFromEnd, sum = 0;
    for (size_t i = 0; i < m_Presets.size(); ++i) {
        const int preset = m_Presets[i];
        if (preset == 0)
            eng::logError("Roll rule setup cant be 0!!!");
        if (preset < 0) {
            rules[i].CurrencyCount = -preset;
            remaining += preset;
        } else {
            sum += preset;
        }
    }
    const float perWeight
        = sum > 0 ? static_cast<float>(std::max(remaining, 0)) / static_cast<float>(sum) : 0;
    for (size_t i = 0; i < m_Presets.size(); ++i) {
        if (m_Presets[i] <= 0)
            continue;
        rules[i].CurrencyCount
            = eng::nearestInt(static_cast<double>(perWeight * static_cast<float>(m_Presets[i])));
        if (rules[i].CurrencyCount == 0)
            eng::logError("Roll " + std::to_string(i + 1) + " rule is 0!!! TotalEnemyCount:"
                + std::to_string(enemyCount) + " OffsetFromEnd:" + std::to_string(UnusedCountFromEnd));
    }
    return rules;
}

std::vector<RollRules> RollRulesSetting::GetBonusAbilityRollRules(
    const std::vector<int>& enemiesPerWave) const
{
    std::vector<RollRules> rules = Type == RollRulesType::PerWave ? WithCounts(enemiesPerWave)
        : Type == RollRulesType::PresetCounts
        ? WithCounts(m_Presets)
        : GetWeights(std::accumulate(enemiesPerWave.begin(), enemiesPerWave.end(), 0));
    for (size_t i = 0; i < std::min(rules.size(), RulesPreset.size()); ++i) {
        const int count = rules[i].CurrencyCount;
        rules[i] = RulesPreset[i];
        rules[i].CurrencyCount = count;
        if (Type == RollRulesType::PerWave)
            rules[i].ShopProductAvailable = true; // by design: this mode always offers it
    }
    return rules;
}

} // namespace Corvane
