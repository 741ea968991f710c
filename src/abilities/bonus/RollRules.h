#pragma once

#include "abilities/AbilityIds.h"
#include "engine/types/Described.h"

namespace Corvane {

/// One choice of cards during a run: how many kills earn it, and what it offers.
struct RollRules {
    DESCRIBED(RollRules)
    FIELD(int, CurrencyCount) = 0;
    FIELD(std::vector<BonusAbilitySettingId>, RollItemOverride); // these cards instead of rolled ones
    FIELD(bool, ReRollAvailable) = true;
    FIELD(bool, ShopProductAvailable) = true;
    FIELD(bool, TakeAllAvailable) = true;
    FIELD(bool, ForceExclusive) = false;
};

ENUMERATION(RollRulesType, PerWave = 1, PresetCounts = 2, Weights = 3)

/// When the choices of a stage come.
struct RollRulesSetting {
    DESCRIBED(RollRulesSetting)
    FIELD(RollRulesType, Type) = RollRulesType::Weights;
    /// Kills for each choice. With weights: shares of all kills; a negative one is a plain number of kills.
    FIELD(std::vector<int>, m_Presets);
    FIELD(int, UnusedCountFromEnd) = 10; // kills at the end that earn nothing any more
    FIELD(std::vector<RollRules>, RulesPreset); // what each choice offers; its kills are ignored

    std::vector<RollRules> GetBonusAbilityRollRules(const std::vector<int>& enemiesPerWave) const;

private:
    std::vector<RollRules> GetWeights(int enemyCount) const;
};

} // namespace Corvane
