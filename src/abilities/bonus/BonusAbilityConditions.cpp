#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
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

/// Whether the run has taken a card.
class ConditionHasBonusAbilityActive final : public Condition {
    DESCRIBED(ConditionHasBonusAbilityActive, Condition)
    FIELD(BonusAbilitySettingId, m_BonusAbility);
    FIELD(bool, m_Active) = true; // false: it must not have
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        return m_Context->Services().Require<BonusAbilityService>()->IsBonusAbilityActive(m_BonusAbility)
            == m_Active;
    }
};

} // namespace Corvane
