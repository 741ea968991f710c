/*
 * Keeps account of what the cards taken in a run have done and puts it into words. CardTaken turns
 * a card into deeds, each with a kind, a factor and the events that it counts. Battle events then
 * add to the sums of the deeds that match, and GetDeeds and GetNews add up all copies of a card.
 * Events reach only deeds that exist already, so a card gets nothing for what happened before it
 * was taken. GetOccasion works out deeds without storing them, just to choose which figure speaks
 * for a card.
 */
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/ICardLedger.h"
#include "abilities/buffs/BuffSetting.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "core/Lifecycle.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include <unordered_set>

namespace Corvane {
namespace {

/// What a card can do that one can count.
enum class DeedKind {
    All, // damage of whom it has brought
    Damage, // by attacks that only it sets off
    Share, // of all that its owner does: what it added when it was taken
    Push,
    Hold, // frozen, dazzled, in traps
    Slow, // enemies who came
    Hurry, // the same, for cards that have a price
    Weaken, // health that they lack
    Spare, // health that the wall kept
};

// TermOf uses the kind as an index, so the terms must stand in the order of DeedKind and a new
// kind needs its term at the same place.
constexpr std::array DeedTerms{"CARD_DID_DAMAGE", "CARD_DID_DAMAGE", "CARD_DID_SHARE", "CARD_DID_PUSH",
    "CARD_DID_HOLD", "CARD_DID_SLOW", "CARD_DID_HURRY", "CARD_DID_WEAKEN", "CARD_DID_SPARE"};

struct Deed {
    DeedKind Kind;
    double Factor = 1; // of what happens that is the card's own; for shares see WeightOf
    eng::Guid Owner{}; // whose hits count; none: those of all weapons and heroes
    eng::Guid Cause{}; // the attack or buff; none: thorns
    double Sum = 0;
};

/// Of what came in spite of a reduction: what it has kept away.
double KeptAway(double reduction)
{
    // With a reduction of 0.2 the factor is 0.2 / 0.8 = 0.25: of 100 only 80 came, and 80 * 0.25 =
    // 20 were kept away. The lower bound of 0.01 avoids a division by zero when the reduction
    // reaches 1.
    return reduction / std::max(1 - reduction, 0.01);
}

/// By which cards share what they did together: those that double the damage one after the other count alike.
double WeightOf(double share)
{
    // Logarithms let shares that multiply be added. A share of 0.5 weighs about 0.693, two of them
    // 1.386, and ShareOut turns that back into 1 - exp(-1.386) = 0.75. The lower bound keeps the
    // weight finite, at about 4.6.
    return -std::log(std::max(1 - share, 0.01));
}

bool Raises(const ItemAttribute& bonus, const AttributeSettingId& attribute)
{
    // The attribute is dereferenced below, so an empty id has to leave here. The sign of the bonus
    // is not looked at; callers that need a direction test V themselves.
    if (attribute.IsEmpty())
        return false;
    const AttributeList& effects = attribute->GetEffectAttributes();
    return std::ranges::find(effects, bonus.Sid) != effects.end();
}

class CardLedger final : public ICardLedger,
                         public IBattleListener,
                         public IInitializeWithContext,
                         public UsesContext {
public:
    void Initialize(IContext& context) override
    {
        context.Services().Require<WallDefendedBase>()->HealthLost.add({this, &CardLedger::OnWallHurt});
    }

    void Clear() override
    {
        m_Taken.clear();
        m_Fighters.clear();
        m_Damage.clear();
        m_WallLoss = 0;
    }

    void CardTaken(const BonusAbilitySetting& card) override
    {
        const auto& forecast = Service<ICardForecast>();
        // The promise is kept as text, so GetPromise later shows what was forecast at this moment.
        Taken taken{card, forecast.GetEffectText(card), {}};
        // A card that brings a unit gets deeds only for its first copy. They count by the unit's
        // Guid, which further copies share, and SumUp would add the same damage once for each.
        // HasTaken must therefore be asked before the card is added to m_Taken.
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card))
            taken.Deeds = FindDeeds(*bonuses);
        else if (const UnitSettingId unit = card.GetUnit(); !unit.IsEmpty() && !HasTaken(card))
            taken.Deeds
                = {{DeedKind::All, 1, unit.GetGuid()}, {DeedKind::Hold, 1, unit.GetGuid(), unit.GetGuid()}};
        // Figures join the promise only where no deeds can be counted.
        if (const std::string figures = forecast.Describe(card); taken.Deeds.empty() && !figures.empty())
            taken.Promise += "\n" + figures;
        m_Taken.push_back(std::move(taken));
    }

    std::string GetPromise(const BonusAbilitySetting& card) const override
    {
        std::string promise;
        // The loop runs to the end, so the copy taken last wins; a card never taken gives an empty
        // text.
        for (const Taken& taken : m_Taken)
            if (taken.Card.GetGuid() == card.GetGuid())
                promise = taken.Promise;
        return promise;
    }

    std::string GetDeeds(const BonusAbilitySetting& card) const override
    {
        const std::map<DeedKind, double> sums = SumUp(card);
        std::string text;
        for (const auto& [kind, sum] : sums)
            if (sum >= 1)
                text += (text.empty() ? "" : ", ") + Tell(TermOf(kind), sum);
        // A card whose deeds have not reached 1 yet is told with a 0 for its first kind. The text
        // is empty only if it has nothing to count.
        return text.empty() && !sums.empty() ? Tell(TermOf(sums.begin()->first), 0) : text;
    }

    std::string GetNews() const override
    {
        // Goes from the newest card back to the first that has something to show. The index is
        // compared before it is lowered, so the body never sees one that wrapped around.
        for (size_t i = m_Taken.size(); i-- > 0;) {
            const BonusAbilitySetting& card = *m_Taken[i].Card;
            if (std::ranges::any_of(SumUp(card), [](const auto& deed) { return deed.second >= 1; }))
                return eng::format(eng::translate("CARDS_NEWS"), card.GetItemName(), GetDeeds(card));
        }
        return "";
    }

    std::string GetOccasion(const BonusAbilitySetting& card) const override
    {
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses || !bonuses->m_Unit.IsEmpty())
            return "";
        const std::vector<Deed> deeds = FindDeeds(*bonuses);
        if (deeds.empty())
            return "";
        // The first deed decides, so the order in which FindDeeds adds them matters here: attacks,
        // then a share, then what single bonuses do.
        const Deed& first = deeds.front();
        switch (first.Kind) {
        case DeedKind::Share: {
            const auto done = m_Damage.find(first.Owner);
            const bool isForWall = first.Owner == GetWallOwner();
            return Tell(
                isForWall ? "CARDS_WALL_DID" : "CARDS_LEADER_DID", done == m_Damage.end() ? 0 : done->second);
        }
        case DeedKind::Damage:
        case DeedKind::Spare:
            return Tell("CARDS_WALL_LOST", static_cast<double>(m_WallLoss));
        // Cards for a unit have left above, so these are Slow, Hurry and Weaken, which all count
        // enemies as they spawn.
        default:
            return Tell("CARDS_TO_COME", Service<EnemySpawnService>().GetEnemiesToCome());
        }
    }

private:
    struct Taken {
        BonusAbilitySettingId Card;
        std::string Promise;
        std::vector<Deed> Deeds;
    };

    static const char* TermOf(DeedKind kind) { return DeedTerms[static_cast<size_t>(kind)]; }
    static std::string Tell(const char* term, double number)
    {
        return eng::format(
            eng::translate(term), FlyOverDamageFormatter::Format(static_cast<int64_t>(std::round(number))));
    }
    std::map<DeedKind, double> SumUp(const BonusAbilitySetting& card) const // of all its copies
    {
        // The map is ordered, so GetDeeds tells the kinds in the order of DeedKind. Kinds with a
        // sum of 0 get an entry too, by which GetDeeds knows a card that has done nothing yet from
        // one without deeds.
        std::map<DeedKind, double> sums;
        for (const Taken& taken : m_Taken)
            if (taken.Card.GetGuid() == card.GetGuid())
                for (const Deed& deed : taken.Deeds)
                    sums[deed.Kind] += deed.Sum;
        return sums;
    }
    bool HasTaken(const BonusAbilitySetting& card) const
    {
        return std::ranges::any_of(
            m_Taken, [&](const Taken& taken) { return taken.Card.GetGuid() == card.GetGuid(); });
    }
    eng::Guid GetWallOwner() const
    {
        return Service<WallDefendedBase>().AttackActionAgent().GetAttributeAgent().GetOwnerGuid();
    }

    std::vector<Deed> FindDeeds(const BonusAbilityAttributes& card) const
    {
        std::vector<Deed> deeds;
        const eng::Guid& unit = card.m_Unit.GetGuid();
        for (const AttackActionSettingId& attack : card.m_ActivationAttackActions)
            deeds.push_back({DeedKind::Damage, 1, unit, attack.GetGuid()});

        const auto& common = Settings<GameplayCommonSetting>();
        const GameAttackActionAgent& wall = Service<WallDefendedBase>().AttackActionAgent();
        const eng::Guid wallOwner = GetWallOwner();
        const bool isForWall = card.m_Unit.IsEmpty() && card.m_GroupId != common.PlayerGroupId;
        // A card that sets off attacks is measured by them and gets no share. For a card of the
        // player's group the unit's Guid is empty, which ShareOut reads as all of m_Fighters. The
        // leader is tried only if the forecast knows no share.
        if (const double share = deeds.empty() ? Service<ICardForecast>().GetShare(card) : 0; share > 0)
            deeds.push_back({DeedKind::Share, WeightOf(share), isForWall ? wallOwner : unit});
        else if (deeds.empty() && card.m_Unit.IsEmpty() && !isForWall)
            AddLeader(card, deeds);

        const AttributeSettingId& thorns = common.ActionAttributes.DealBackDamageMultiplierAttributeId;
        // A card for a unit is searched only for what its hits leave behind; for others the first
        // test that fits decides. The part of the thorns is the bonus over the present power plus
        // the bonus: 0.3 on top of 0.2 gives 0.3 / 0.5 = 0.6. Its Cause stays empty, so it matches
        // hits that name no action. The deeds about enemies and wall health need no owner, since
        // their events are matched by kind alone.
        for (const ItemAttribute& bonus : card.GetShownAttributes(card.GetUpgradeTier(Context()))) {
            if (!card.m_Unit.IsEmpty())
                AddHindrances(bonus, *card.m_Unit, deeds);
            else if (Raises(bonus, thorns))
                deeds.push_back(
                    {DeedKind::Damage, bonus.V / (wall.GetAgentAttributePower(thorns) + bonus.V), wallOwner});
            else if (Raises(bonus, common.MoveSpeedAttributeId))
                deeds.push_back({bonus.V < 0 ? DeedKind::Slow : DeedKind::Hurry});
            else if (bonus.V < 0 && bonus.Sid == common.EnemyHealthAttributeId)
                deeds.push_back({DeedKind::Weaken, KeptAway(-bonus.V)});
            else if (bonus.V < 0 && bonus.Sid == common.EnemyAttackAttributeId)
                deeds.push_back({DeedKind::Spare, KeptAway(-bonus.V)});
        }
        return deeds;
    }

    /// A card for the player's side that makes nobody on it better is for who leads it: his net strikes on
    /// its way out, and harder on its way back.
    void AddLeader(const BonusAbilityAttributes& card, std::vector<Deed>& deeds) const
    {
        const auto* characters = Services().Get<ICharacterService>();
        const ItemAttributes bonuses = card.GetShownAttributes(card.GetUpgradeTier(Context()));
        if (!characters || bonuses.empty())
            return;
        // Two strikes of 1 each make 2 without the card and 2 + more with it. A bonus of 0.5 is
        // thus a share of 0.5 / 2.5 = 0.2.
        const double more = bonuses.front().V;
        deeds.push_back({DeedKind::Share, WeightOf(more / (2 + more)),
            characters->GetEquippedCharacter()->m_AF.GetGuid()});
    }

    /// What its hits may leave on enemies, if that bonus makes it likelier.
    static void AddHindrances(
        const ItemAttribute& bonus, const BaseUnitSetting& unit, std::vector<Deed>& deeds)
    {
        for (const BuffSetup& buff : unit.AttackActionId->m_Buffs)
            if (Raises(bonus, buff.ApplyChance.Sid)) {
                // Any buff other than a knock back counts as Hold. The buff's Guid becomes the
                // Cause that EnemyHindered compares.
                const bool pushes = buff.BuffId->m_ActionType == BuffActionType::KnockBack;
                deeds.push_back(
                    {pushes ? DeedKind::Push : DeedKind::Hold, 1, unit.GetGuid(), buff.BuffId.GetGuid()});
            }
    }

    // --- what happens

    void ForEachDeed(const auto& act)
    {
        for (Taken& taken : m_Taken)
            for (Deed& deed : taken.Deeds)
                act(deed);
    }
    void Count(double amount, const auto& isFor)
    {
        ForEachDeed([&](Deed& deed) {
            if (isFor(deed))
                deed.Sum += amount * deed.Factor;
        });
    }

    void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit) override
    {
        if (hit >= 0)
            return; // enemies heal each other too
        const auto damage = -static_cast<double>(change);
        m_Damage[owner] += damage;
        // The deed of the card that brought the owner takes the whole damage, whatever the deeds
        // below take of the same hit.
        Count(damage, [&](const Deed& deed) { return deed.Kind == DeedKind::All && deed.Owner == owner; });
        // Damage that a card set off itself must not be shared out again. If thorns do 100 and a
        // card has a factor of 0.6, it gets 60 and only 40 go on to ShareOut.
        double ofNoCard = damage;
        ForEachDeed([&](Deed& deed) {
            if (deed.Kind != DeedKind::Damage || deed.Owner != owner || deed.Cause != action)
                return;
            deed.Sum += damage * deed.Factor;
            ofNoCard -= damage * deed.Factor;
        });
        ShareOut(owner, ofNoCard);
    }

    /// Together the cards have as much as the damage would be less without all of them.
    void ShareOut(const eng::Guid& owner, double damage)
    {
        // A deed without an owner takes part only in hits of m_Fighters, so damage by traps does
        // not count for it.
        const auto isFor = [&](const Deed& deed) {
            return deed.Kind == DeedKind::Share
                && (deed.Owner == eng::Guid() ? m_Fighters.contains(owner) : deed.Owner == owner);
        };
        double all = 0;
        ForEachDeed([&](const Deed& deed) { all += isFor(deed) ? deed.Factor : 0; });
        // Two cards of weight 0.693 did 75 of 100 damage together; 75 / 1.386 is about 54.1, and
        // Count multiplies it by each weight, which gives 37.5 for each. Without a matching deed
        // the sum is 0 and must not be divided by.
        if (all > 0)
            Count(damage * (1 - std::exp(-all)) / all, isFor);
    }

    void EnemyHindered(const eng::Guid& owner, const eng::Guid& cause) override
    {
        Count(1, [&](const Deed& deed) {
            return (deed.Kind == DeedKind::Push || deed.Kind == DeedKind::Hold) && deed.Owner == owner
                && deed.Cause == cause;
        });
    }

    void EnemySpawned(EnemyBase& enemy) override
    {
        Count(
            1, [](const Deed& deed) { return deed.Kind == DeedKind::Slow || deed.Kind == DeedKind::Hurry; });
        // KeptAway expects the health that is left after the reduction: an enemy with 80 and a
        // reduction of 0.2 adds 20.
        Count(static_cast<double>(enemy.GetMaxHealth()),
            [](const Deed& deed) { return deed.Kind == DeedKind::Weaken; });
    }

    void OnWallHurt(int64_t health)
    {
        // Grows with or without a matching card, since GetOccasion shows it for cards not yet
        // taken.
        m_WallLoss += health;
        Count(static_cast<double>(health), [](const Deed& deed) { return deed.Kind == DeedKind::Spare; });
    }

    void UnitSpawned(UnitBase& unit) override
    {
        // Only deeds without an owner ask m_Fighters; a deed that names a trap's Guid still counts
        // its hits.
        if (unit.UnitSetting().m_CardType != UnitCardType::Trap)
            m_Fighters.insert(unit.UnitSetting().GetGuid());
    }

    // New ones must go to the end: GetNews and GetPromise rely on the last being the newest.
    std::vector<Taken> m_Taken; // as they were taken, some more than once
    std::unordered_set<eng::Guid> m_Fighters; // weapons and heroes of this run
    // Unlike the sums of the deeds, this holds all damage since Clear, also from before a card was
    // taken.
    std::unordered_map<eng::Guid, double> m_Damage; // by whose hits did it
    int64_t m_WallLoss = 0; // of health
};

const RegisterService<CardLedger> Registered;

} // namespace
} // namespace Corvane
