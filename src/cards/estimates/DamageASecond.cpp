/*
 * Estimates how much damage a weapon or hero does each second, and how much a further bonus would
 * still add. A fighter modelled from the card supplies attack figures; Volleys works out the hits
 * of one volley on a crowd and follows the attacks it sets off, calling itself for each of them.
 * The result is divided by the cooldown, plus the time of the pulses where the cooldown waits for
 * them. Foes replaces the usual crowd by given enemies, so that damage beyond their health is not
 * counted.
 */
#include "cards/estimates/DamageASecond.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ModelFighter.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "cards/BaseUnitSetting.h"
#include "cards/estimates/Shares.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

#include <cmath>

namespace Corvane {

namespace {

/// Of an average hit, to somebody without armour.
double DamageOfHit(GameAttackActionAgent& agent, const AttackActionItem& action)
{
    // Borrowed from the agent: it has to be given back by ReturnAttackInfo, and nothing may use it
    // or the attributes in it afterwards.
    AttackActionInfo& info = agent.CreateAttackInfo(action, 1, 0, false);
    const AttributeSet& all = info.AttributeAttackInfo.PassiveBody;
    double damage = 0;
    for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes) {
        // Effects on the attacker itself and those with a positive multiplier are no damage to an
        // enemy.
        if (kind->Target == AttackTarget::Self || kind->GetEffectMultiplier() > 0)
            continue;
        const AttributeSettings* chance = kind->GetCriticalChance();
        const AttributeSettings* factor = kind->GetCriticalMultiplier();
        // What criticals add on average. A chance of 0.25 and a multiplier of 3 give 0.25 * 2 =
        // 0.5, so a hit of 100 counts as 150. The limits keep the chance from passing 1 and a
        // multiplier below 1 from lowering the damage.
        const double criticals = chance && factor
            ? std::clamp(GetAnyAttributeEffect(*chance, all, {}), 0., 1.)
                * std::max(GetAnyAttributeEffect(*factor, all, {}) - 1, 0.)
            : 0;
        damage += ApplyEffects(kind->GetEffectAttributes(), all, value) * (1 + criticals);
    }
    agent.ReturnAttackInfo(info);
    return damage;
}

/// Without what cards add.
int OwnFigure(const AttackActionItem& action, const AttributeSettingId& attribute)
{
    // Read from the attack's setting and not through the agent, whose figures may include bonuses.
    // A missing attribute counts as 0.
    const ItemAttributes& figures = action.Setting.m_Attributes;
    const auto own = std::ranges::find(figures, attribute, &ItemAttribute::Sid);
    return own == figures.end() ? 0 : eng::nearestInt(own->V);
}

// Follows one volley through the crowd. It keeps references to the agent, the context and the
// trial, so it mustn't outlive them; it is used as a temporary within one expression.
class Volleys {
public:
    Volleys(IContext& context, GameAttackActionAgent& agent, const ShotTrial& trial)
        : m_Context(context)
        , m_Agent(agent)
        , m_Trial(trial)
        , m_Closeness(trial.Against ? trial.Against->Closeness : 1)
        , m_IsAimed(trial.Against
              && agent.GetAgentAttributePower(
                     context.Settings<GameplayCommonSetting>().ManualDamageAttributeId)
                  > 0)
    {
    }

    /// Of one volley that is aimed at somebody, with all that it sets off.
    double DamageOf(const AttackActionItem& action, const AttackFigures& shot) const
    {
        return DamageOf(
            action, shot, {.First = 1, .Others = m_Closeness, .End = m_IsAimed ? Share::AimedToTheEnd : 1});
    }

private:
    /// Where a shot begins.
    struct Place {
        double First; // how surely it meets somebody there
        double Others; // how many more stand around, as a share of those in a usual crowd
        double End = 1; // how surely it ends where it was meant to
        int Generation = 0; // of the attacks that set each other off before it
    };

    // Adds up the shot's own hits and its followers, each weighted by how often its moment occurs.
    // Followers come back here through DamageOfFollower with a generation one higher, which ends
    // the recursion.
    double DamageOf(const AttackActionItem& action, const AttackFigures& shot, const Place& place) const
    {
        const AttackActionSetting& setting = action.Setting;
        const double hit = DamageOfHit(m_Agent, action) * GrowthOf(action, shot),
                     hits = EnemiesReached(shot, place) * std::max(shot.HitCount, 1);
        const Foes* foes = m_Trial.Against;
        // Against known foes a hit counts as the kills it brings times their average health, so
        // what exceeds the health of the fallen is lost. Without foes the whole hit counts, and a
        // fixed share of kills serves the kill attacks.
        const double kills = foes ? foes->KillsOf(hit) : Share::KillsOfUsualHit,
                     loss = foes ? kills * foes->AverageHealth() : hit;
        const auto follower = [&](const SubAttack& attack, AttackMoment moment, double first) {
            return DamageOfFollower(attack, moment, first, place.Generation + 1);
        };
        // End and Custom followers come once for each shot, Hit followers with each enemy hit, and
        // Kill followers only with the hits that kill, times their chance.
        const double damage = hits * loss
            + follower(setting.EndSubAttack, AttackMoment::End, place.End * ChanceToEndAtSomebody(shot))
            + follower(setting.CustomSubAttack, AttackMoment::Custom, 0)
            + hits * follower(setting.HitSubAttack, AttackMoment::Hit, 1)
            + hits * kills * ChanceOfKillAttack(setting)
                * follower(setting.KillSubAttack, AttackMoment::Kill, 0);
        // The Start follower is outside the first product: it comes once for each volley, however
        // many projectiles fly, but again whenever the volley is repeated.
        return (damage * (1 + ShotsBeside(shot)) + follower(setting.StartSubAttack, AttackMoment::Start, 1))
            * (1 + shot.FireAgain);
    }

    /// How many of the volley's other shots hit like the first one, which alone is aimed.
    static double ShotsBeside(const AttackFigures& shot)
    {
        // Whole division is meant here. Four projectiles leave 3 beside the aimed one: (3 + 1) / 2
        // = 2 count towards the middle and 3 / 2 = 1 towards the edge. A single projectile gives
        // 0.
        const int more = std::max(shot.ProjectilesCount - 1, 0);
        const bool stays = shot.HitCount > 1 || shot.Speed <= 0; // until somebody comes
        const double inTime = stays ? 1 : std::min(static_cast<double>(shot.Speed) / Share::QuickEnough, 1.);
        return inTime * (Share::TowardsTheMiddle * ((more + 1) / 2) + Share::TowardsTheEdge * (more / 2));
    }
    /// Of a crowd, by one shot: a wide one also hits the neighbours, and the further one pierces or bounces,
    /// the fewer still stand in its way. Each leap is a shot of its own.
    double EnemiesReached(const AttackFigures& shot, const Place& place) const
    {
        // The quotient with pow is the sum of a geometric series, one term for each enemy pierced.
        // With next at 0.5 and a penetration of 3 it is 1 + 0.5 + 0.25 = 1.75, and without
        // penetration 0.
        const double width = std::max(static_cast<double>(shot.Size) - 1, 0.),
                     next = Share::FartherBehind * place.Others,
                     behind = Share::NextBehind * (1 + Share::WideWay * width)
            * (1 - std::pow(next, shot.Penetration)) / (1 - next),
                     afterWalls
            = Share::AfterWalls * shot.Bounce * (Share::StraightToWalls + shot.Penetration),
                     beside = Share::Neighbours * width;
        return (place.First + place.Others * (behind + afterWalls + beside))
            * (1 + Company() * shot.TargetChain);
    }
    /// How surely others are near whom a shot has hit: unless he comes alone.
    double Company() const { return m_Closeness > 0 ? 1 : 0; }
    /// At the last whom it can hit. Else it flies on to where nobody is.
    double ChanceToEndAtSomebody(const AttackFigures& shot) const
    {
        // Without penetration the exponent is 0 and the chance is 1, even where nobody stands
        // near: the shot ends at the one it hits. Each further enemy it can pierce lowers the
        // chance.
        return std::pow(Share::SomebodyAtTheEnd * std::min(m_Closeness, 1.), shot.Penetration);
    }
    /// On average of its hits.
    double GrowthOf(const AttackActionItem& action, const AttackFigures& shot) const
    {
        // The first hit has no growth yet and the last has it HitCount - 1 times, so the mean is
        // half of that. A growth of 0.1 over 5 hits gives 1 + 0.1 * 4 / 2 = 1.2.
        const double growth = m_Agent.GetItemAttributePower(action, action.Figures.DamageRampAttributeId);
        return 1 + growth * std::max(shot.HitCount - 1, 0) / 2;
    }
    static double ChanceOfKillAttack(const AttackActionSetting& setting)
    {
        const auto* projectile = eng::as<const ProjectileAttackActionSetting>(&setting);
        return projectile ? static_cast<double>(projectile->KillSubAttackChance) : 1;
    }

    /// `first`: how surely somebody stands where it begins.
    double DamageOfFollower(const SubAttack& attack, AttackMoment moment, double first, int generation) const
    {
        // The player's own shot is generation 0, so three followers in a row count and the fourth
        // gives 0. Without a limit, an attack that sets itself off would never end the recursion.
        constexpr int LastThatCounts = 3; // attacks may set themselves off for ever
        const AttackActionItem* action = generation <= LastThatCounts && Comes(attack, moment)
            ? m_Agent.GetActionItem(attack.AttackId)
            : nullptr;
        if (!action)
            return 0;
        // More of them find nobody else there, nor do those that come back from the edge of the field.
        const AttackActionSetupAttributes& ids = action->Figures;
        // Taken from the attack's own setting, so that extra projectiles from cards don't multiply
        // followers as well. With 3 projectiles and 1 repetition the result below counts 6 times.
        const int shots = std::max(OwnFigure(*action, ids.ProjectilesCountAttributeId), 1),
                  volleys = 1 + OwnFigure(*action, ids.ProjectileFireAgainAttributeId);
        AttackFigures shot = m_Agent.GetFigures(*action);
        // The product at the end already counts projectiles and repetitions. Left in the figures,
        // they would be counted again by DamageOf.
        shot.ProjectilesCount = 1;
        shot.FireAgain = shot.Bounce = 0;
        Place place{.First = first, .Others = m_Closeness, .Generation = generation};
        // Around someone who was hit, others stand as in a usual crowd, unless he is alone. At the
        // end of a flight it depends on how surely somebody is there: half the closeness if nobody
        // is, all of it if somebody surely is. Custom and Kill moments multiply by the closeness
        // twice.
        if (moment == AttackMoment::Hit)
            place.Others = Company();
        else if (moment == AttackMoment::End)
            place.Others *= (1 + first) / 2;
        else if (moment != AttackMoment::Start)
            place.Others *= m_Closeness;
        // Has to follow the choice of Others above, since the Custom moment reads it. It replaces
        // the chance that was passed in, which by then has had its effect on Others.
        if (shot.Speed > 0 && moment != AttackMoment::Start) // flies on, aimed at nobody
            place.First
                = Share::BesideTheTarget * (moment == AttackMoment::Custom ? place.Others : m_Closeness);
        return shots * volleys * DamageOf(*action, shot, place);
    }
    /// Whatever asks for no card comes with each shot. In other moments it may need luck.
    bool Comes(const SubAttack& attack, AttackMoment moment) const
    {
        if (!attack.HasAction())
            return false;
        // Comes before the condition, so that an attack under trial counts although the card that
        // allows it isn't taken yet.
        if (std::ranges::find(m_Trial.SwitchedOn, attack.AttackId) != m_Trial.SwitchedOn.end())
            return true;
        // A condition, where there is one, decides alone for each moment. Without it, only Start
        // and End attacks that need no attribute count, so Hit, Kill and Custom attacks are left
        // out.
        const bool isSure = moment == AttackMoment::Start || moment == AttackMoment::End;
        return attack.ActivateCondition ? IsTrue(attack.ActivateCondition.get(), m_Context)
                                        : isSure && attack.ActivateAttributeId.IsEmpty();
    }

    IContext& m_Context;
    GameAttackActionAgent& m_Agent;
    const ShotTrial& m_Trial;
    const double m_Closeness;
    const bool m_IsAimed; // by the player, in that battle
};

/// What `find` sees in a unit that is ready for battle, and in its attack.
auto LookAt(IContext& context, const UnitInventoryItem& card, const auto& find)
{
    // Lives only during this call, so what `find` returns mustn't point into the model or its
    // attack info.
    ModelFighter model(context, card);
    return find(model, card.GetSettings<BaseUnitSetting>()->AttackActionId);
}

} // namespace

void Foes::Add(double health, int count)
{
    // The totals must always match the list, since the averages and KillsOf rely on them.
    m_Kinds.push_back({health, count});
    m_Count += count;
    m_Health += health * count;
}

Foes Foes::After(double left) const
{
    // A copy, so the closeness and the count stay and only the health shrinks, in the list and in
    // the total alike.
    Foes hurt = *this;
    hurt.m_Health *= left;
    for (Kind& kind : hurt.m_Kinds)
        kind.Health *= left;
    return hurt;
}

double Foes::KillsOf(double hit) const
{
    double hits = 0;
    // Each foe takes at least one hit, however strong it is. Four foes with 100 health and a hit
    // of 50 need 4 * (2 + LastHitWasted) hits, and 4 divided by that is the kills for each hit.
    // The tiny lower limit keeps a hit of 0 from dividing by zero.
    for (const Kind& kind : m_Kinds)
        hits += kind.Count * std::max(kind.Health / std::max(hit, 1e-9) + Share::LastHitWasted, 1.);
    return hits > 0 ? m_Count / hits : 0;
}

double Foes::LossOf(double hit) const
{
    double loss = 0;
    // With three foes at 20 health, one at 100 and a hit of 50, that is 3 * 20 + 50 = 110, or 27.5
    // for each. Without foes the full hit is returned.
    for (const Kind& kind : m_Kinds)
        loss += kind.Count * std::min(kind.Health, hit);
    return m_Count > 0 ? loss / m_Count : hit;
}

double GetDamageASecond(
    IContext& context, const UnitInventoryItem& card, int levelsAbove, const ShotTrial& trial)
{
    const auto& unit = *card.GetSettings<BaseUnitSetting>();
    ModelFighter model(context, card, levelsAbove);
    const auto& common = context.Settings<GameplayCommonSetting>();
    const AttributeSettingId& cooldown = common.GetCooldownAttrByElement(unit.m_ElementType);
    // Both attacks share the unit's cooldown by element. An attack the model doesn't have adds 0.
    return GetDamageASecond(context, model, unit.AttackActionId, cooldown, trial)
        + GetDamageASecond(context, model, unit.SecondaryAttackId, cooldown, trial);
}

double GetShareOfBonus(IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus)
{
    return LookAt(context, card, [&](GameAttackActionAgent& agent, const AttackActionSettingId& attack) {
        return GetShareOfBonus(agent, attack, bonus);
    });
}

double GetShareOfBonus(
    GameAttackActionAgent& agent, const AttackActionSettingId& attack, const AttributeSettingId& bonus)
{
    const AttackActionItem* action = agent.GetActionItem(attack);
    if (!action)
        return 1;
    // Stays 1 if no attack attribute is affected by the bonus. A base of 100 that other bonuses
    // have raised to 250 gives 0.4: another 10 percent of the base is only 4 percent of the
    // present hit.
    double share = 1;
    AttackActionInfo& info = agent.CreateAttackInfo(*action, 1, 0, false);
    for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes)
        if (const AttributeList& effects = kind->GetEffectAttributes();
            std::ranges::find(effects, bonus) != effects.end())
            share = value / ApplyEffects(effects, info.AttributeAttackInfo.PassiveBody, value);
    agent.ReturnAttackInfo(info);
    return share;
}

std::optional<double> GetCriticalsLeft(
    IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus)
{
    return LookAt(context, card, [&](GameAttackActionAgent& agent, const AttackActionSettingId& attack) {
        std::optional<double> left;
        const AttackActionItem* action = agent.GetActionItem(attack);
        if (!action)
            return left;
        AttackActionInfo& info = agent.CreateAttackInfo(*action, 1, 0, false);
        for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes) {
            const AttributeSettings* chance = kind->GetCriticalChance();
            // The fallback to the kind itself only gives the reference something to bind to; the
            // check for a chance below keeps it from being used. At a chance of 0.85 there is 0.15
            // left, and past 1 it is 0, which differs from no value, where the bonus doesn't raise
            // criticals at all.
            const AttributeList& raisedBy = (chance ? chance : kind)->GetEffectAttributes();
            if (chance && std::ranges::find(raisedBy, bonus) != raisedBy.end())
                left = std::max(
                    1 - GetAnyAttributeEffect(*chance, info.AttributeAttackInfo.PassiveBody, {}), 0.);
        }
        agent.ReturnAttackInfo(info);
        return left;
    });
}

double GetBonusLeft(double bonus, double share, int decimals)
{
    // The number of steps in a bonus of 1. Without decimals, 0.2 at a share of 0.33 is 6.6 steps,
    // rounded to 7, so 0.07; with one decimal it stays 0.066. What would round to 0 becomes one
    // step, and a full share returns the bonus unrounded.
    const double steps = 100 * std::pow(10, decimals);
    return share < 1 ? std::max(std::round(bonus * share * steps), 1.) / steps : bonus;
}

double GetDamageASecond(IContext& context, GameAttackActionAgent& agent, const AttackActionSettingId& attack,
    const AttributeSettingId& cooldown, const ShotTrial& trial)
{
    const AttackActionItem* action = agent.GetActionItem(attack);
    const double pause = agent.GetAgentAttributePower(cooldown);
    // Somebody without this attack, or without a cooldown to divide by, counts as doing no damage.
    if (!action || pause <= 0)
        return 0;
    const AttackFigures shot = agent.GetFigures(*action);
    // If the cooldown starts only after the last pulse, the pulses lengthen the cycle: a pause of
    // 2 with 4 pulses at 0.5 makes 4 seconds instead of 2.
    const double strikes = action->Setting.UseCooldownAfterHitCount
        ? static_cast<double>(shot.HitInterval) * shot.HitCount
        : 0;
    // Bonuses for aiming by hand count only against given foes, so that the general estimate
    // doesn't depend on how somebody plays.
    const double aimed = trial.Against
        ? agent.GetAgentAttributePower(context.Settings<GameplayCommonSetting>().ManualDamageAttributeId)
        : 0;
    return (1 + Share::Aimed * aimed) * Volleys(context, agent, trial).DamageOf(*action, shot)
        / (pause + strikes);
}

} // namespace Corvane
