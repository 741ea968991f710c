/*
 * Lists what a card can be credited with once it is taken: for each deed its kind, the part of it
 * that is the card's own, and whose hits or which cause to count. FindCardDeeds() prefers attacks
 * that the card sets off, else asks the forecast for its share of the damage, then adds what its
 * bonuses do to enemies or the wall. A unit's card for which nothing was found is credited with
 * the unit's damage since then.
 */
#include "cards/estimates/CardDeeds.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/CardTarget.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/buffs/BuffSetting.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "cards/CharacterSetting.h"
#include "framework/IContext.h"

#include <cmath>

namespace Corvane {

namespace {

/// By which cards share what they did together: those that double the damage one after the other count alike.
double WeightOf(double share)
{
    // Logarithms add up where factors multiply. Doubling is a share of 0.5 and weighs 0.69;
    // doubling twice is a share of 0.75 and weighs 1.39. The floor keeps the logarithm finite and
    // the weight below 4.61.
    return -std::log(std::max(1 - share, 0.01));
}

/// Of what came in spite of a reduction: what it has kept away.
double KeptAway(double reduction)
{
    // With a reduction of 0.2, 80 of 100 still come: 20 were kept away, which is 0.25 of those 80.
    // The floor avoids a division by zero for a reduction of 1.
    return reduction / std::max(1 - reduction, 0.01);
}

bool Raises(const ItemAttribute& bonus, const AttributeSettingId& attribute)
{
    // An empty id must not be followed to its effects.
    if (attribute.IsEmpty())
        return false;
    const AttributeList& effects = attribute->GetEffectAttributes();
    return std::ranges::find(effects, bonus.Sid) != effects.end();
}

/// What the unit's hits may leave on enemies, if that bonus makes it likelier.
void AddHindrances(const ItemAttribute& bonus, const BaseUnitSetting& unit, std::vector<CardDeed>& deeds)
{
    for (const BuffSetup& buff : unit.AttackActionId->m_Buffs)
        if (Raises(bonus, buff.ApplyChance.Sid)) {
            const bool pushes = buff.BuffId->m_ActionType == BuffActionType::KnockBack;
            deeds.push_back(
                {pushes ? CardDeedKind::Push : CardDeedKind::Hold, 1, unit.GetGuid(), buff.BuffId.GetGuid()});
        }
}

/// A bonus for enemies or for the wall.
void AddForField(IContext& context, const ItemAttribute& bonus, std::vector<CardDeed>& deeds)
{
    const auto& common = context.Settings<GameplayCommonSetting>();
    const AttributeSettingId& thorns = common.ActionAttributes.DealBackDamageMultiplierAttributeId;
    if (Raises(bonus, thorns)) {
        const double before
            = context.Service<WallDefendedBase>().AttackActionAgent().GetAgentAttributePower(thorns);
        // The bonus's part of all thorns: 0.1 on top of 0.3 gives 0.25, and without any before it
        // the whole.
        deeds.push_back({CardDeedKind::Damage, bonus.V / (before + bonus.V), GetWallOwner(context)});
    } else if (Raises(bonus, common.MoveSpeedAttributeId)) {
        deeds.push_back({bonus.V < 0 ? CardDeedKind::Delay : CardDeedKind::Hurry, std::abs(bonus.V)});
    } else if (bonus.V < 0 && bonus.Sid == common.EnemyHealthAttributeId) {
        deeds.push_back({CardDeedKind::Weaken, KeptAway(-bonus.V)});
    } else if (bonus.V < 0 && bonus.Sid == common.EnemyAttackAttributeId) {
        deeds.push_back({CardDeedKind::Spare, KeptAway(-bonus.V)});
    }
}

} // namespace

const char* TermOf(CardDeedKind kind)
{
    // In the order of CardDeedKind, which is the index: a new kind needs its term at the same
    // place.
    constexpr const char* Terms[]
        = {"CARD_DID_DAMAGE", "CARD_DID_SINCE", "CARD_DID_DAMAGE", "CARD_DID_SHARE", "CARD_DID_PUSH",
            "CARD_DID_HOLD", "CARD_DID_WEAKEN", "CARD_DID_SPARE", "CARD_DID_DELAY", "CARD_DID_HURRY"};
    return Terms[static_cast<size_t>(kind)];
}

eng::Guid GetWallOwner(IContext& context)
{
    return context.Service<WallDefendedBase>().AttackActionAgent().GetAttributeAgent().GetOwnerGuid();
}

std::vector<CardDeed> FindCardDeeds(IContext& context, const BonusAbilityAttributes& card)
{
    std::vector<CardDeed> deeds;
    const ItemAttributes bonuses = card.GetShownAttributes(card.GetUpgradeTier(context));
    if (!card.m_Leader.IsEmpty()) { // his net strikes on its way out, and harder on its way back
        const double harder = bonuses.empty() ? 0 : bonuses.front().V;
        // One strike out and 1 + harder back make 2 + harder, of which the card added harder: with
        // 0.5 that is 0.5 / 2.5 = 0.2. No other deeds are looked for.
        return {{CardDeedKind::Share, WeightOf(harder / (2 + harder)), card.m_Leader->m_AF.GetGuid()}};
    }
    const bool isForField = IsForField(context, card);
    for (const AttackActionSettingId& attack : card.m_ActivationAttackActions)
        deeds.push_back({CardDeedKind::Damage, 1, card.m_Unit.GetGuid(), attack.GetGuid()});
    // Asked only if no attack can be counted directly, else the same damage would be credited
    // twice.
    if (deeds.empty())
        if (const double share = context.Service<ICardForecast>().GetShare(card); share > 0)
            deeds.push_back({CardDeedKind::Share, WeightOf(share),
                isForField ? GetWallOwner(context) : card.m_Unit.GetGuid()});
    for (const ItemAttribute& bonus : bonuses)
        if (!card.m_Unit.IsEmpty())
            AddHindrances(bonus, *card.m_Unit, deeds);
        else if (isForField)
            AddForField(context, bonus, deeds);
    if (deeds.empty() && !card.m_Unit.IsEmpty())
        deeds.push_back({CardDeedKind::Since, 1, card.m_Unit.GetGuid()});
    return deeds;
}

} // namespace Corvane
