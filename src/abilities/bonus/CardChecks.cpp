/*
 * Reads the activation conditions of cards and returns lists of complaints about card and unit
 * settings. The helpers first reduce a condition to the parts that must hold whichever way it is
 * met, then read earlier cards or required units from those. Three constants hand their lambdas to
 * CheckedClass, and an empty list means that there is nothing to tell. The last two pass
 * Verdict::Hint with theirs.
 */
#include "abilities/bonus/BonusAbilitySpawnUnit.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "cards/BaseUnitSetting.h"
#include "cards/IUnitGateCondition.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <set>

// Whether anybody can get a card.
namespace Corvane {

namespace {

/// Of several ways none is needed.
void AddNeeded(const Condition* condition, std::vector<const Condition*>& needed)
{
    // AND groups are opened at any depth, so AND(a, AND(b, c)) gives a, b and c. Another kind of
    // group goes in whole, and the casts of the callers then pass over it and what it holds. A
    // null condition adds nothing.
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            AddNeeded(operand.get(), needed);
    else if (condition)
        needed.push_back(condition);
}

std::vector<const Condition*> NeededBy(const BonusAbilitySetting& card)
{
    std::vector<const Condition*> needed;
    AddNeeded(card.ActivationCondition.get(), needed);
    return needed;
}

/// All that the run must have taken before, also for those cards.
void AddCardsBefore(const BonusAbilitySetting& card, std::set<const BonusAbilitySetting*>& before)
{
    // A card is followed only when insert finds it new, which ends the recursion on a circle. If A
    // needs B and B needs A, a start at A adds B, then A, and stops at the B that it already has.
    for (const Condition* condition : NeededBy(card))
        if (const auto* taken = dynamic_cast<const ConditionHasBonusAbilityActive*>(condition))
            if (taken->m_Active && taken->m_BonusAbility.IsValid()
                && before.insert(taken->m_BonusAbility.GetSettings()).second)
                AddCardsBefore(*taken->m_BonusAbility, before);
}

/// Those of whom it asks for a level, or for cards that this run has taken.
std::vector<eng::Guid> UnitsNeededBy(const BonusAbilitySetting& card)
{
    std::vector<eng::Guid> units;
    for (const Condition* condition : NeededBy(card)) {
        if (const auto* gate = dynamic_cast<const IUnitGateCondition*>(condition))
            units.push_back(gate->GetRequiredUnit().GetGuid());
        if (const auto* tier = dynamic_cast<const ConditionBonusAbilityTier*>(condition);
            tier && !tier->m_Unit.IsEmpty())
            units.push_back(tier->m_Unit.GetGuid());
    }
    return units;
}

const CheckedClass<BonusAbilitySetting> Checked([](const BonusAbilitySetting& card) {
    Mistakes mistakes;
    std::set<const BonusAbilitySetting*> before;
    AddCardsBefore(card, before);
    // The card isn't put into the set at the start, so it stands there only if the chain led back
    // to it.
    if (before.contains(&card))
        mistakes.emplace_back("is never offered: it needs a card that needs this one");
    const UnitSettingId unit = card.GetUnit();
    const std::vector<eng::Guid> needed = UnitsNeededBy(card);
    // The unit's settings are read only for cards that use a hero slot. An unlock level of 1 asks
    // for nothing; from 2 on the condition must name the unit.
    if (card.UsesHeroSlot() && unit->m_UnlockLevel > 1
        && std::ranges::find(needed, unit.GetGuid()) == needed.end())
        mistakes.push_back("brings " + unit.ToString()
            + " to players who don't have him: its ActivationCondition names no level of his");
    return mistakes;
});

const CheckedClass<BonusAbilitySetting> Doubted(
    [](const BonusAbilitySetting& card) {
        Mistakes hints;
        const UnitSettingId unit = card.GetUnit();
        // Each required unit that differs gives a hint of its own; a card without a valid unit
        // gives none.
        for (const eng::Guid& other : UnitsNeededBy(card))
            if (unit.IsValid() && other != unit.GetGuid())
                hints.push_back("is one for " + unit.ToString() + ", but its ActivationCondition asks for "
                    + UnitSettingId(other).ToString());
        return hints;
    },
    Verdict::Hint);

const CheckedClass<BaseUnitSetting> Missed(
    [](const BaseUnitSetting& unit) {
        const auto* cards = SettingsManager::Get<BonusAbilitySettingCollection>();
        for (size_t i = 0; cards && i < cards->GetChildCount(); ++i)
            if (const auto* joining = dynamic_cast<const BonusAbilitySpawnUnit*>(&(*cards)[i]);
                joining && joining->m_Unit.GetGuid() == unit.GetGuid())
                return Mistakes();
        return Mistakes{"never joins a battle: no card has it as its m_Unit"};
    },
    Verdict::Hint);

} // namespace

} // namespace Corvane
