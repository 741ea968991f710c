#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

bool ConditionBonusAbilityTier::OnIsTrue() const
{
    return m_Unit.IsEmpty()
        || m_Context->Services().Require<BonusAbilityService>()->Progression().GetUnitMaxTier(
               m_Unit.GetGuid())
        >= m_Tier;
}

/// How many choices of cards the run has had.
class ConditionBonusAbilityRolledWaves final : public Condition {
    DESCRIBED(ConditionBonusAbilityRolledWaves, Condition)
    FIELD(ConditionCompare, C) = ConditionCompare::BiggerEqual;
    FIELD(int, W) = 0;
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        return Compare(C, m_Context->Services().Require<BonusAbilityService>()->GetRolledWaves(), W);
    }
};

bool ConditionHasBonusAbilityActive::OnIsTrue() const
{
    const auto* cards = m_Context->Services().Get<BonusAbilityService>(); // none outside of runs
    return (cards && cards->IsBonusAbilityActive(m_BonusAbility)) == m_Active;
}

} // namespace Corvane
