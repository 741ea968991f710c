/*
 * Estimates what a card would add in the present battle, and puts that into words. Most answers
 * come from Try(), which measures a figure, supposes the card taken and measures again.
 * GetPromise() sends mending and field cards their own ways and the rest through FindGain(), after
 * which traps are judged by their hit and fighters by the damage that enemies would leave them to
 * do. All of it is weighed against the health that comes a second. Tell() turns the resulting
 * promise into text.
 */
#include "abilities/bonus/BonusAbilityAttackItem.h"
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/CardTarget.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/ICardForecast.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/AttackActionSetting.h"
#include "battle/agents/attacks/ModelFighter.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "cards/CardService.h"
#include "cards/estimates/Attackers.h"
#include "cards/estimates/CardDeeds.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/DescribeRise.h"
#include "cards/estimates/Shares.h"
#include "cards/estimates/ShownFigures.h"
#include "cards/estimates/SideStrength.h"
#include "cards/estimates/WhatIf.h"
#include "castle/wall/WallSkinService.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include <cmath>

namespace Corvane {
namespace {

std::string TellAbout(const char* term, const std::string& who, double figure)
{
    return eng::format(eng::translate(term), who, FlyOverDamageFormatter::FormatEstimate(figure));
}

std::string Tell(const CardPromise& promise)
{
    const auto& [kind, who, now, then] = promise;
    switch (kind) {
    case CardPromiseKind::Nothing:
        return "";
    case CardPromiseKind::Damage:
        return TellAbout("CARDS_DAMAGE", who, then);
    case CardPromiseKind::Strong:
        return eng::translate("CARDS_SIDE_STRONG");
    // A new trap has nothing to rise from: GetMoreOfTrap() gives it a now of 0, and only its hit
    // is told.
    case CardPromiseKind::TrapHit:
        return now > 0 ? DescribeRise("ADVICE_TRAP", who, now, then)
                       : TellAbout("CARDS_TRAP_DAMAGE", who, then);
    case CardPromiseKind::TrapEnough:
        return eng::format(eng::translate("CARDS_TRAP_ENOUGH"), who);
    case CardPromiseKind::TrapStrong:
        return eng::format(eng::translate("CARDS_TRAP_STRONG"), who);
    case CardPromiseKind::TrapIdle:
        return eng::translate("CARDS_TRAP_IDLE");
    case CardPromiseKind::WallShots:
        return TellAbout("CARDS_DAMAGE", who, then);
    case CardPromiseKind::WallShotsLater:
        return eng::translate("CARDS_WALL_SHOTS");
    case CardPromiseKind::Weaker:
        // GetWeaker() promises this only if then is below now, so the difference is positive.
        return eng::format(
            eng::translate("CARDS_WEAKEN"), FlyOverDamageFormatter::FormatEstimate(now - then));
    case CardPromiseKind::Health:
        return DescribeRise("ADVICE_HEALTH", who, now, then);
    }
    return "";
}

// Without fields of its own: each answer is measured anew from the services, and holds only for
// the moment of the call.
class CardForecast final : public ICardForecast, public UsesContext {
public:
    ItemAttributes GetEffects(const BonusAbilitySetting& card) const override
    {
        ItemAttributes effects = card.GetShownAttributes(card.GetUpgradeTier(Context()));
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card))
            for (ItemAttribute& effect : effects) {
                // A negative factor takes its part of the whole, whatever other bonuses there are,
                // so it is shown as it stands. Others join the bonuses already there and add less
                // the more of those there are.
                const bool actsOnWhole = effect.V < 0
                    && effect.Sid->AttributeStackingType() == AttributeCalculationType::Multiply;
                if (!actsOnWhole)
                    effect.V = std::copysign(
                        GetBonusLeft(std::abs(effect.V), GetShareForAll(*bonuses, effect.Sid)), effect.V);
                // No value means that the effect has no such limit.
                if (const auto left = GetCriticalsLeftForAll(*bonuses, effect.Sid))
                    effect.V = std::min(effect.V, *left);
            }
        return effects;
    }

    bool CanAdd(const BonusAbilitySetting& card) const override
    {
        constexpr double Least = 0.01; // that a card can tell
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        const ItemAttributes effects = card.GetShownAttributes(card.GetUpgradeTier(Context()));
        // One effect with something left is enough. Those without a limit count as 1 and so pass;
        // cards of another type, or without effects, aren't held back either.
        return !bonuses || effects.empty() || std::ranges::any_of(effects, [&](const ItemAttribute& effect) {
            return GetCriticalsLeftForAll(*bonuses, effect.Sid).value_or(1) >= Least;
        });
    }

    CardPromise GetPromise(const BonusAbilitySetting& card) const override
    {
        if (const auto* attack = eng::as<const BonusAbilityAttackItem>(&card))
            return GetMending(attack->AttackActionId);
        // This has to come before FindGain(), which gives no gain for field cards.
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
            bonuses && IsForField(Context(), *bonuses))
            return GetMoreWallShots(*bonuses);
        const Attackers attackers = GetAttackers(Context());
        const std::optional<Gain> gain = FindGain(card, attackers);
        return !gain           ? CardPromise()
            : IsTrap(gain->Of) ? GetMoreOfTrap(*gain, attackers)
                               : GetMore(*gain, attackers);
    }

    std::string Describe(const BonusAbilitySetting& card) const override { return Tell(GetPromise(card)); }

    bool IsIdle(const BonusAbilitySetting& card) const override
    {
        const Attackers attackers = GetAttackers(Context());
        const std::optional<Gain> gain = FindGain(card, attackers);
        // Without a gain, as with attacks left to luck, nothing can be said, and the card isn't
        // called idle.
        return gain && (IsTrap(gain->Of) ? FallBeforeTraps(attackers) : IsIdle(*gain, attackers));
    }

    double GetShare(const BonusAbilitySetting& card) const override
    {
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses)
            return 0;
        const auto [now, then] = IsForField(Context(), *bonuses)
            ? TryWallShots(*bonuses)
            : TryDamage(*bonuses, GetAttackers(Context()));
        // The part of the later figure that the card brought: from 100 to 125 it is 1 - 0.8 = 0.2.
        // A card that adds nothing has no share, which also keeps a then of 0 out of the division.
        return then > now ? 1 - now / then : 0;
    }

private:
    /// What somebody does, or would do with a card; of no unit: all together.
    struct Gain {
        UnitSettingId Of;
        double Now, Then;
    };
    /// None: nobody does more damage, or only luck can tell how much.
    std::optional<Gain> FindGain(const BonusAbilitySetting& card, const Attackers& attackers) const
    {
        const UnitSettingId unit = card.GetUnit();
        // A newcomer does nothing yet, so all that he would do is gain.
        if (card.GetSettingType() == BonusAbilitySettingType::SpawnUnit)
            return Gain{unit, 0, Measure(unit, attackers)};
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses || IsForField(Context(), *bonuses)
            || std::ranges::any_of(bonuses->m_ActivationAttackActions,
                [](const AttackActionSettingId& attack) { return attack->IsLeftToLuck; }))
            return {};
        const auto [now, then] = TryDamage(*bonuses, attackers);
        // Changes() looks both ways, so a gain may also be a loss: whoever uses it has to compare
        // Then with Now.
        return Changes(now, then) ? std::optional<Gain>({unit, now, then}) : std::nullopt;
    }

    using Attacks = std::span<const AttackActionSettingId>;
    /// Any figure as it is, and as it would be with that card, which lets them set off these attacks.
    std::pair<double, double> Try(const BonusAbilityAttributes& card, const auto& measure) const
    {
        // Measured before the card is supposed; the other way round, both figures would contain
        // it.
        const double now = measure({});
        WhatIf taken(Context());
        taken.Take(card);
        // The supposition ends with this method, after the second figure has been measured. The
        // card's attacks are handed over only here, as nobody sets them off without it.
        return {now, measure(card.m_ActivationAttackActions)};
    }
    std::pair<double, double> TryDamage(const BonusAbilityAttributes& card, const Attackers& attackers) const
    {
        return Try(card, [&](Attacks switchedOn) { return Measure(card.GetUnit(), attackers, switchedOn); });
    }
    std::pair<double, double> TryWallShots(const BonusAbilityAttributes& card) const
    {
        // Settled before Try(), so that both figures are measured against the same enemies, even
        // if the card would change them.
        const Foes near = GetAttackers(Context()).Together.After(Share::HealthNearTheWall);
        return Try(card, [&](Attacks) { return GetWallShots(Context(), {.Against = near.IfAny()}); });
    }

    /// The damage of one fighter, or of all on the field, on average of a battle. The more all do, the fewer
    /// enemies live long enough to stand close together.
    double Measure(const UnitSettingId& unit, const Attackers& attackers, Attacks switchedOn = {}) const
    {
        // Worked out in two passes: first what all do against the full crowd, then the figure
        // asked for against the thinned one. If all do as much as comes, closeness is divided by 1
        // + SideThinsCrowd. The attacks switched on count in both passes. Only Together is
        // thinned, not Last.
        Attackers left = attackers;
        if (attackers.HealthASecond > 0)
            left.Together.Closeness /= 1
                + Share::SideThinsCrowd * MeasureAmong({}, attackers, switchedOn) / attackers.HealthASecond;
        return MeasureAmong(unit, left, switchedOn);
    }
    double MeasureAmong(const UnitSettingId& unit, const Attackers& attackers, Attacks switchedOn) const
    {
        const auto against = [&](const Foes& foes) {
            return Measure(unit, {.SwitchedOn = switchedOn, .Against = foes.IfAny()});
        };
        // Weighted by time: with 100 against all, 60 against the last and a LastShare of 0.25, it
        // is 90.
        return attackers.LastShare > 0
            ? std::lerp(against(attackers.Together), against(attackers.Last), attackers.LastShare)
            : against(attackers.Together);
    }
    /// The wall shoots only at who is near: what it could do would promise too much.
    double Measure(const UnitSettingId& unit, const ShotTrial& trial) const
    {
        if (!unit.IsEmpty())
            return DamageOf(unit, trial);
        double all = 0;
        for (const UnitSettingId& fighter : GetFighters())
            all += DamageOf(fighter, trial);
        return all;
    }
    /// On the field; between battles the weapon, which begins.
    std::vector<UnitSettingId> GetFighters() const
    {
        const auto& cards = Service<CardService>();
        const auto* field = Services().Get<ICardEffects>();
        if (!field)
            return {cards.GetUnitSettingsID(cards.GetEquipped())};
        // Only weapons and heroes are asked for, so figures for all together leave traps out.
        std::vector<UnitSettingId> fighters;
        for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
            for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
                if (const UnitSettingId unit = cards.GetUnitSettingsID(uid); field->IsOnField(unit))
                    fighters.push_back(unit);
        return fighters;
    }

    /// The same as GetShareOfBonus, for all whom the card makes better: who does more damage counts more.
    double GetShareForAll(const BonusAbilityAttributes& card, const AttributeSettingId& bonus) const
    {
        if (IsForField(Context(), card)) {
            const auto [now, then] = TryWallShots(card);
            // If the card leaves the wall's shots as they are, its bonus is about something else
            // and counts whole.
            return Changes(now, then) ? GetWallShareOfBonus(Context(), bonus) : 1;
        }
        double damage = 0, raised = 0;
        for (const UnitSettingId& fighter : GetFightersFor(card))
            if (const UnitInventoryItem* unit = Service<CardService>().GetCard(fighter)) {
                const double each = DamageOf(fighter);
                damage += each;
                // An average weighted by damage: 300 with a share of 0.5 and 100 with 0.9 give
                // (150 + 90) / 400 = 0.6.
                raised += each * GetShareOfBonus(Context(), *unit, bonus);
            }
        // While nobody does damage there is nothing to weigh by, and the bonus counts whole.
        return damage > 0 ? raised / damage : 1;
    }

    /// The same as GetCriticalsLeft, of whoever has most left.
    std::optional<double> GetCriticalsLeftForAll(
        const BonusAbilityAttributes& card, const AttributeSettingId& bonus) const
    {
        std::optional<double> most;
        for (const UnitSettingId& fighter : GetFightersFor(card))
            if (const UnitInventoryItem* unit = Service<CardService>().GetCard(fighter)) {
                const std::optional<double> left = GetCriticalsLeft(Context(), *unit, bonus);
                // One fighter without a limit is enough to make the card worth its full bonus, so
                // the others don't matter.
                if (!left)
                    return {};
                most = std::max(most.value_or(0), *left);
            }
        // Still empty if there was no fighter to ask, as with field cards: that, too, means no
        // limit.
        return most;
    }

    std::vector<UnitSettingId> GetFightersFor(const BonusAbilityAttributes& card) const
    {
        // A card for one unit concerns that unit whether it is on the field or not.
        if (!card.m_Unit.IsEmpty())
            return {card.m_Unit};
        return IsForField(Context(), card) ? std::vector<UnitSettingId>() : GetFighters();
    }

    /// More damage than somebody has health does nothing: it is no promise. Nor is a trap to which nobody
    /// comes.
    CardPromise GetMoreOfTrap(const Gain& gain, const Attackers& attackers) const
    {
        const auto& [trap, now, then] = gain;
        const double enough = attackers.StrongestCommon;
        const std::string name = trap->GetItemName();
        if (then <= 0)
            return {};
        // Comes before the comparison with health: even the strongest trap does nothing where
        // nobody arrives.
        if (FallBeforeTraps(attackers))
            return {CardPromiseKind::TrapIdle};
        // With 500 as the strongest one's health, a rise from 400 to 520 makes the trap enough,
        // while one from 510 finds it strong already. If that health is 0, there is nothing to
        // compare with, and the hit is told.
        if (enough > 0 && then >= enough)
            return {now >= enough ? CardPromiseKind::TrapStrong : CardPromiseKind::TrapEnough, name};
        // A now of 0 is passed on as it is, since Tell() knows a new trap by it.
        return {CardPromiseKind::TrapHit, name, now > 0 ? LossInTraps(now, attackers) : 0,
            LossInTraps(then, attackers)};
    }
    /// Others have shot before enemies come so far.
    static double LossInTraps(double hit, const Attackers& attackers)
    {
        return attackers.Together.After(Share::HealthNearTheWall).LossOf(hit);
    }

    /// What a newcomer or a better weapon would add, by one measure, so that players can compare them. No
    /// unit: all together.
    CardPromise GetMore(const Gain& gain, const Attackers& attackers) const
    {
        // FindGain() lets losses through; they are no promise.
        if (gain.Then <= gain.Now)
            return {};
        if (NeedsNoMore(attackers))
            return {CardPromiseKind::Strong};
        const std::string who = gain.Of.IsEmpty() ? eng::translate("ADVICE_ALL") : gain.Of->GetItemName();
        // The yield is already a difference, so it stands as then, beside a now of 0.
        return {CardPromiseKind::Damage, who, 0, GetYield(gain, attackers)};
    }
    bool IsIdle(const Gain& gain, const Attackers& attackers) const
    {
        constexpr double HardlyAny = 0.01; // of all that comes
        // One in a hundred of what comes: of 2000 a second, less than 20 is idle. Between battles
        // nothing comes, and as no gain lies below 0, no card is idle then.
        return gain.Then > gain.Now && GetYield(gain, attackers) < HardlyAny * attackers.HealthASecond;
    }
    bool FallBeforeTraps(const Attackers& attackers) const
    {
        constexpr float NearlyWhole = 0.9f; // else players see enemies at the wall
        constexpr double Clearly = 1.5;
        // A wall above 0.9 of its health bears out the estimate, so doing as much as comes is
        // enough. Once it has suffered more, the side must do half as much again before traps
        // count as idle.
        return DoesMoreThanComes(
            attackers, Service<WallDefendedBase>().GetHealthPercentage() > NearlyWhole ? 1 : Clearly);
    }
    /// Who has won here before keeps his wall whole then. What a card adds would mostly find nobody.
    bool NeedsNoMore(const Attackers& attackers) const
    {
        // Outside a run there may be neither service nor match; then nobody counts as strong
        // enough.
        const auto* run = Services().Get<GameplayService>();
        const MatchData* match = run ? run->GetMatchData() : nullptr;
        return match && match->IsReplay() && DoesMoreThanComes(attackers);
    }
    bool DoesMoreThanComes(const Attackers& attackers, double times = 1) const
    {
        // While nothing comes this is false, else any side, even one without damage, would do more
        // than enough.
        return attackers.HealthASecond > 0
            && Measure({}, attackers) >= times * Share::WavesHurry * attackers.HealthASecond;
    }

    /// More damage a second, on average of the battle. Nobody can hurt who has fallen: the more all could do
    /// of what comes, the less each really does.
    double GetYield(const Gain& gain, const Attackers& attackers) const
    {
        const double enough = Share::LastWaves * attackers.HealthASecond;
        // Without enemies to share there is no limit, and the plain difference is told.
        if (enough <= 0)
            return gain.Then - gain.Now;
        const auto done = [enough](double damage, double others) {
            // Damage far below enough counts nearly whole; far above it, each gets about his part
            // of enough. With enough at 1000, 300 beside 450 of others is divided by hypot(1,
            // 0.75) = 1.25 and leaves 240.
            return damage / std::hypot(1, (damage + others) / enough);
        };
        // Cards still to come are counted in from the start: otherwise early ones would promise
        // more than the rest of the battle leaves them.
        const double side = Measure({}, attackers) + Share::CardsToCome * attackers.HealthASecond;
        if (gain.Of.IsEmpty()) // those to come will have it, too
            return done(side * gain.Then / gain.Now, 0) - done(side, 0);
        // The others stay the same in both figures, so that only the unit's own part is compared.
        // For a newcomer the second term is 0, and the yield is what he would really do.
        const double others = side - gain.Now;
        return done(gain.Then, others) - done(gain.Now, others);
    }

    /// Of cards that weaken enemies, told so that it compares with more damage. Not of those that also make
    /// them faster: that costs as much.
    CardPromise GetWeaker(const BonusAbilityAttributes& card) const
    {
        if (std::ranges::any_of(FindCardDeeds(Context(), card),
                [](const CardDeed& deed) { return deed.Kind == CardDeedKind::Hurry; }))
            return {};
        // Here the enemies are asked for within the measure, unlike in TryWallShots(): their
        // health is the very figure that the card changes.
        const auto [now, then] = Try(card, [&](Attacks) { return GetAttackers(Context()).HealthASecond; });
        if (then >= now || !Changes(now, then))
            return {};
        return NeedsNoMore(GetAttackers(Context())) ? CardPromise(CardPromiseKind::Strong)
                                                    : CardPromise(CardPromiseKind::Weaker, "", now, then);
    }

    /// Most of the wall's shots need enemies who are near: it goes on from what they have really done.
    CardPromise GetMoreWallShots(const BonusAbilityAttributes& card) const
    {
        constexpr int UntilTheyAreNear = 10; // seconds
        const auto [now, then] = TryWallShots(card);
        // Field cards that leave the shots alone may still weaken enemies.
        if (!Changes(now, then))
            return GetWeaker(card);
        const int seconds = Service<GameplayService>().GetGameDuration() - UntilTheyAreNear;
        const auto done
            = static_cast<double>(Service<BattleInformationService>().GetDamage(GetWallOwner(Context())));
        // The real average so far times the estimated rise. After 70 seconds, 60 count: 6000 done
        // is 100 a second, and a rise by a fifth adds 20, times MoreAtTheWall. It takes 20 seconds
        // of battle before there is enough to go by.
        const double more = now > 0 && seconds >= UntilTheyAreNear
            ? Share::MoreAtTheWall * done / seconds * (then / now - 1)
            : 0;
        // Too early or too little to put a figure on: the text then does without one.
        if (more < 1)
            return {CardPromiseKind::WallShotsLater};
        return {CardPromiseKind::WallShots, eng::translate("ADVICE_WALL"), 0, more};
    }

    /// By an agent of its own: the wall that stands there prepares nothing.
    CardPromise GetMending(const AttackActionSettingId& attack) const
    {
        auto& wall = Service<WallDefendedBase>();
        ModelFighter mason(Context(), Service<WallSkinService>().GetWallSetup());
        mason.InitAdditionalAttack(attack);
        const auto now = static_cast<double>(wall.GetCurrentHealth());
        double then = now;
        // If no attack comes of it, then stays equal to now and nothing is promised.
        if (AttackActionInfo* hit = mason.CreateAttackInfo(attack)) {
            // Health can't rise above its maximum: at 950 of 1000, mending 200 promises only 50,
            // and a whole wall promises nothing.
            then = std::min(now + wall.AttackActionAgent().GetDamagePower(*hit),
                static_cast<double>(wall.GetMaxHealth()));
            // What was borrowed for the estimate goes back as soon as its power has been read.
            mason.ReturnAttackInfo(*hit);
        }
        return Changes(now, then)
            ? CardPromise(CardPromiseKind::Health, eng::translate("ADVICE_WALL"), now, then)
            : CardPromise();
    }

    double DamageOf(const UnitSettingId& unit, const ShotTrial& trial = {}) const
    {
        const UnitInventoryItem* card = Service<CardService>().GetCard(unit);
        // A trap's figure is that of its hit, not of a second, and the trial doesn't touch it:
        // neither the crowd nor attacks switched on make a difference. Whoever has no card does
        // nothing.
        return !card       ? 0
            : IsTrap(unit) ? GetTrapDamage(Context(), *card)
                           : GetDamageASecond(Context(), *card, 0, trial);
    }

    static bool IsTrap(const UnitSettingId& unit)
    {
        // All together are an empty id, which must not be followed.
        return !unit.IsEmpty() && unit->m_CardType == UnitCardType::Trap;
    }
    static bool Changes(double now, double then)
    {
        constexpr double Least = 0.001; // a share that one could see
        // Measured against now: 1000 must change by more than 1. From 0 any change counts, while 0
        // to 0 is none.
        return std::abs(then - now) > now * Least;
    }
};

const RegisterService<CardForecast> Registered;

} // namespace
} // namespace Corvane
