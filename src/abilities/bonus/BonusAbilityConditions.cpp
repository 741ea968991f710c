#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

bool ConditionBonusAbilityTier::Holds(const IContext& context) const
{
    return m_Unit.IsEmpty()
        || context.Service<BonusAbilityService>().Progression().GetUnitMaxTier(m_Unit.GetGuid()) >= m_Tier;
}

/// How many choices of cards the run has had.
class ConditionBonusAbilityRolledWaves final : public Condition {
    DESCRIBED(ConditionBonusAbilityRolledWaves, Condition)
    FIELD(ConditionCompare, C) = ConditionCompare::BiggerEqual;
    FIELD(int, W) = 0;

    bool Holds(const IContext& context) const override
    {
        return Compare(C, context.Service<BonusAbilityService>().GetRolledWaves(), W);
    }
};

bool ConditionHasBonusAbilityActive::Holds(const IContext& context) const
{
    const auto* cards = context.Services().Get<BonusAbilityService>(); // none outside of runs
    return (cards && cards->IsBonusAbilityActive(m_BonusAbility)) == m_Active;
}

} // namespace Corvane
