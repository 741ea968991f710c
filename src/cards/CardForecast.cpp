/*
 * Tells what a bonus card would do for the player, as figures, as a text and as a share of damage.
 * For a card of attributes, Try measures a figure, adds the card to a temporary provider in the
 * same context and measures again; Describe and GetShare turn the two figures into words or a
 * fraction. New units, mending and attacks set off by shots are described from their own figures,
 * without such a trial. The damage of a unit comes from its card in CardService, so a unit without
 * one counts as 0.
 */
#include "abilities/bonus/BonusAbilityAttackItem.h"
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityAttributesProvider.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/ICardForecast.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "cards/CardService.h"
#include "cards/DamageASecond.h"
#include "cards/DescribeRise.h"
#include "cards/SideStrength.h"
#include "cards/screens/ShownFigures.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

class CardForecast final : public ICardForecast, public UsesContext {
public:
    ItemAttributes GetEffects(const BonusAbilitySetting& card) const override
    {
        constexpr double Percent = 0.01;
        ItemAttributes effects = card.GetShownAttributes(card.GetUpgradeTier(Context()));
        // A bonus that helps only part of the damage is scaled down to whole percents: 0.2 with a
        // share of 0.33 becomes 0.066 and then 0.07. At least one percent remains, so 0.01 with a
        // share of 0.2 stays 0.01. Values of 0 or less keep their size.
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card))
            for (ItemAttribute& effect : effects) // what takes away acts on the whole
                if (const double share = effect.V > 0 ? GetShareForAll(*bonuses, effect.Sid) : 1; share < 1)
                    effect.V = std::max(std::round(effect.V * share / Percent), 1.) * Percent;
        return effects;
    }

    std::string GetEffectText(const BonusAbilitySetting& card) const override
    {
        // The weighed figures of GetEffects go only into a card with its own description term;
        // otherwise the card makes its text from the tier.
        return card.m_Description.GetTerm().empty() ? card.GetEffectText(card.GetUpgradeTier(Context()))
                                                    : card.GetEffectText(GetEffects(card));
    }

    std::string Describe(const BonusAbilitySetting& card) const override
    {
        if (card.GetSettingType() == BonusAbilitySettingType::SpawnUnit)
            return DescribeNewcomer(card.GetUnit());
        if (const auto* attack = eng::as<const BonusAbilityAttackItem>(&card))
            return DescribeMending(attack->AttackActionId);
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses)
            return "";
        const UnitSettingId unit = card.GetUnit();
        if (!bonuses->m_ActivationAttackActions.empty())
            return DescribeAttack(unit, bonuses->m_ActivationAttackActions.front());
        const auto [now, then] = Try(*bonuses, [&] { return Measure(unit); });
        return Changes(now, then)
            ? DescribeRise(IsTrap(unit) ? "ADVICE_TRAP" : "ADVICE_DAMAGE",
                  unit.IsEmpty() ? eng::translate("ADVICE_ALL") : unit->GetItemName(), now, then)
            : "";
    }

    double GetShare(const BonusAbilitySetting& card) const override
    {
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses)
            return 0;
        // Measure counts the player's fighters alone, so a card for no unit and for another group
        // is judged by the wall's shots.
        const bool isForWall = card.GetUnit().IsEmpty()
            && bonuses->m_GroupId != Settings<GameplayCommonSetting>().PlayerGroupId;
        const auto [now, then] = Try(*bonuses,
            [&] { return isForWall ? SideStrength::Measure(Context()).WallShots : Measure(card.GetUnit()); });
        // A share of the new total, not of the old one: 100 to 125 gives 0.2, and 0 to 50 gives 1.
        // Asking for a rise first also keeps 0 / 0 out of the division.
        return then > now ? 1 - now / then : 0;
    }

private:
    /// Any figure as it is, and as it would be with that card.
    std::pair<double, double> Try(const BonusAbilityAttributes& card, const auto& measure) const
    {
        const double now = measure();
        BonusAbilityAttributesProvider tried;
        tried.SetContext(Context());
        // Declared after tried, so it's destroyed first, while tried still exists to be cleared,
        // and before Add, so that it also covers a throw there. The second measure runs before
        // either is gone.
        const eng::Subscription onlyHere([&] { tried.Clear(); });
        tried.Add(card, card.GetUpgradeTier(Context()));
        return {now, measure()};
    }

    /// The damage of one fighter, or of all on the field. The wall shoots only at who is near: what it could
    /// do would promise too much.
    double Measure(const UnitSettingId& unit) const
    {
        if (!unit.IsEmpty())
            return DamageOf(unit);
        double all = 0;
        for (const UnitSettingId& fighter : GetFighters())
            all += DamageOf(fighter);
        return all;
    }
    std::vector<UnitSettingId> GetFighters() const // on the field
    {
        const auto& cards = Service<CardService>();
        std::vector<UnitSettingId> fighters;
        // Traps aren't among them, so their damage doesn't enter the sums for the whole field.
        for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
            for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
                if (const UnitSettingId unit = cards.GetUnitSettingsID(uid);
                    Service<ICardEffects>().IsOnField(unit))
                    fighters.push_back(unit);
        return fighters;
    }

    /// The same as GetShareOfBonus, for all whom the card makes better: who does more damage counts more.
    double GetShareForAll(const BonusAbilityAttributes& card, const AttributeSettingId& bonus) const
    {
        // For a group that isn't the player's the list stays empty; the damage is then 0 and the
        // share 1, which leaves the figure as it is.
        std::vector<UnitSettingId> fighters;
        if (!card.m_Unit.IsEmpty())
            fighters = {card.m_Unit};
        else if (card.m_GroupId == Settings<GameplayCommonSetting>().PlayerGroupId)
            fighters = GetFighters();
        double damage = 0, raised = 0;
        for (const UnitSettingId& fighter : fighters)
            if (const UnitInventoryItem* unit = Service<CardService>().GetCard(fighter)) {
                const double each = DamageOf(fighter);
                damage += each;
                // For example, 300 with a share of 0.5 and 100 with a share of 1 give 250 / 400 =
                // 0.625.
                raised += each * GetShareOfBonus(Context(), *unit, bonus);
            }
        return damage > 0 ? raised / damage : 1;
    }

    std::string DescribeNewcomer(const UnitSettingId& unit) const
    {
        // A newcomer has no figure from before to compare with, so the same one is passed twice.
        const double damage = DamageOf(unit);
        return damage > 0 ? DescribeRise(IsTrap(unit) ? "CARDS_TRAP_DAMAGE" : "CARDS_DAMAGE",
                                unit->GetItemName(), damage, damage)
                          : "";
    }

    /// What that unit's shots will set off.
    std::string DescribeAttack(const UnitSettingId& unit, const AttackActionSettingId& attack) const
    {
        const UnitInventoryItem* card = Service<CardService>().GetCard(unit);
        const double damage = card ? GetDamageOfHit(Context(), *card, attack) : 0;
        return damage > 0 ? DescribeRise("CARDS_CATCHES", "", damage, damage) : "";
    }

    std::string DescribeMending(const AttackActionSettingId& attack) const
    {
        auto& wall = Service<WallDefendedBase>();
        GameAttackActionAgent& agent = wall.AttackActionAgent();
        agent.InitAdditionalAttack(attack);
        AttackActionInfo* hit = agent.CreateAttackInfo(attack);
        if (!hit)
            return "";
        // Capped at the highest health: 900 and a power of 200 with a limit of 1000 give 1000. At
        // full health both figures are equal and no text comes out.
        const auto now = static_cast<double>(wall.GetCurrentHealth()),
                   then
            = std::min(now + agent.GetDamagePower(*hit), static_cast<double>(wall.GetMaxHealth()));
        // The hit goes back to the agent only after its power has been read.
        agent.ReturnAttackInfo(*hit);
        return Changes(now, then) ? DescribeRise("ADVICE_HEALTH", eng::translate("ADVICE_WALL"), now, then)
                                  : "";
    }

    double DamageOf(const UnitSettingId& unit) const
    {
        const UnitInventoryItem* card = Service<CardService>().GetCard(unit);
        return !card       ? 0
            : IsTrap(unit) ? GetTrapDamage(Context(), *card)
                           : GetDamageASecond(Context(), *card);
    }

    static bool IsTrap(const UnitSettingId& unit)
    {
        return !unit.IsEmpty() && unit->m_CardType == UnitCardType::Trap;
    }
    static bool Changes(double now, double then)
    {
        constexpr double Least = 0.001; // a share that one could see
        // 1000 to 1000.5 is too little, 1000 to 1002 counts. From 0 any difference counts, but 0
        // to 0 doesn't, as the comparison is strict.
        return std::abs(then - now) > now * Least;
    }
};

const RegisterService<CardForecast> Registered;

} // namespace
} // namespace Corvane
