#include "designer/CardPath.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "abilities/bonus/RollBehaviour.h"
#include "designer/OpenField.h"

#include <algorithm>

namespace Corvane {

namespace {

void AddNeeds(const Condition* condition, BonusAbilities& needs)
{
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            AddNeeds(operand.get(), needs);
    const auto* other = dynamic_cast<const ConditionHasBonusAbilityActive*>(condition);
    if (other && other->m_Active && std::ranges::find(needs, other->m_BonusAbility) == needs.end())
        needs.push_back(other->m_BonusAbility);
}

BonusAbilitySettingId NextStepTo(
    const BonusAbilitySettingId& card, const BonusAbilities& offered, const BonusAbilityService& cards)
{
    BonusAbilities wanted;
    AddNeeds(card->ActivationCondition.get(), wanted);
    for (size_t i = 0; i < wanted.size() && i < 100; ++i) // what they need, too
        AddNeeds(wanted[i]->ActivationCondition.get(), wanted);
    for (const BonusAbilitySettingId& other : offered)
        if (std::ranges::find(wanted, other) != wanted.end() && !cards.IsBonusAbilityActive(other))
            return other;
    const UnitSettingId unit = card->GetUnit();
    for (const BonusAbilitySettingId& other : offered) // brings its unit on
        if (!unit.IsEmpty() && other->GetUnit() == unit)
            return other;
    return {};
}

} // namespace

bool TakeCardsBefore(OpenField& field, const BonusAbilitySettingId& card)
{
    constexpr int Most = 12;
    auto& cards = field.Service<BonusAbilityService>();
    cards.EnemyDied(cards.GetTargetRollCurrencyCount());
    field.Game.WaitFor(cards.RollBonuses()); // some never come with the first choice
    for (int taken = 0; taken <= Most; ++taken) {
        const BonusAbilities offered = cards.GetRollBehaviour()->OfferableCards();
        if (std::ranges::find(offered, card) != offered.end())
            return true;
        const BonusAbilitySettingId next = NextStepTo(card, offered, cards);
        if (next.IsEmpty())
            return false;
        field.Game.WaitFor(cards.TakeCard(next));
    }
    return false;
}

} // namespace Corvane
