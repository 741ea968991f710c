/*
 * Conditions on the cards of a run: the best tier of a unit, the number of choices so far, and
 * whether a card is active. Each asks BonusAbilityService and has its own answer for when there is
 * none.
 */
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

namespace {

const BonusAbilityService* FindCards(const IContext& context) // none: there is no battle
{
    return InBattle(context).Services().Get<BonusAbilityService>();
}

} // namespace

bool ConditionBonusAbilityTier::Holds(const IContext& context) const
{
    // Without a unit there is nothing to require, so this holds even outside of battle.
    if (m_Unit.IsEmpty())
        return true;
    const BonusAbilityService* cards = FindCards(context);
    return cards && cards->Progression().GetUnitMaxTier(m_Unit.GetGuid()) >= m_Tier;
}

/// How many choices of cards the run has had.
class ConditionBonusAbilityRolledWaves final : public Condition {
    // Data is stored under the short names C and W, so these must stay even if the fields are
    // renamed.
    DESCRIBED(ConditionBonusAbilityRolledWaves, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::BiggerEqual;
    FIELD(int, m_Waves, eng::storedAs("W")) = 0;

    bool Holds(const IContext& context) const override
    {
        const BonusAbilityService* cards = FindCards(context);
        return cards && Compare(m_Compare, cards->GetRolledWaves(), m_Waves);
    }
};

bool ConditionHasBonusAbilityActive::Holds(const IContext& context) const
{
    const auto* cards = context.Services().Get<BonusAbilityService>(); // none outside of runs
    // Without a run the card counts as inactive: the condition then holds if m_Active is false and
    // fails if it is true.
    return (cards && cards->IsBonusAbilityActive(m_BonusAbility)) == m_Active;
}

} // namespace Corvane
