/*
 * Keeps a tally of what the cards taken in a battle have achieved and words it for the player.
 * Taking a card stores an entry with its deeds. Battle events then add to the deeds that match in
 * kind, owner or cause, so a deed counts from the moment its card was taken. The text methods add
 * up all entries of the same card and turn the sums into translated phrases. Entries stay in the
 * order of taking, and sharing out damage, figures and news all depend on that order.
 */
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/ICardLedger.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemyFigures.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "cards/estimates/CardDeeds.h"
#include "cards/estimates/WhatIf.h"
#include "core/Lifecycle.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include <unordered_set>

namespace Corvane {
namespace {

/// Counts for each card what only it can have done. Damage that can't be told apart is shared out among the
/// cards that made it.
class CardLedger final : public ICardLedger,
                         public IBattleListener,
                         public IInitializeWithContext,
                         public UsesContext {
public:
    void Initialize(IContext& context) override
    {
        // EnemySpawned reads speeds through this id, so it has to be set before the first enemy
        // spawns.
        m_MoveSpeed = context.Settings<GameplayCommonSetting>().MoveSpeedAttributeId;
        context.Services().Require<WallDefendedBase>()->HealthLost.add({this, &CardLedger::OnWallHurt});
    }

    void Clear() override
    {
        // The average way and its count of walkers must be reset together: an old count would make
        // the new battle's first enemies weigh too little. The move speed id stays, since
        // Initialize alone sets it.
        m_Taken.clear();
        m_Fighters.clear();
        m_WallLoss = 0;
        m_Way = 0;
        m_Walkers = 0;
    }

    void CardTaken(const BonusAbilitySetting& card) override
    {
        const auto& forecast = Service<ICardForecast>();
        Taken taken{card, "", {}, Service<GameplayService>().GetGameDuration()};
        // A unit card gets deeds only the first time. Its All deed already collects the whole
        // damage of that unit, so a second entry would count the same hits twice.
        if (const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card))
            taken.Deeds = FindCardDeeds(Context(), *bonuses);
        else if (const UnitSettingId unit = card.GetUnit(); !unit.IsEmpty() && CountCopies(card) == 0)
            taken.Deeds = {{CardDeedKind::All, 1, unit.GetGuid()},
                {CardDeedKind::Hold, 1, unit.GetGuid(), unit.GetGuid()}};
        // Has to come before the erasure below. Otherwise a second copy that loses all its deeds
        // there would look like a card without any and would get figures too.
        if (taken.Deeds.empty() || taken.Deeds.front().Kind == CardDeedKind::Since)
            if (const std::string figures = forecast.Describe(card); !figures.empty())
                taken.Figures = "\n" + figures;
        if (CountCopies(card) > 0) // what isn't shared out the first one counts for all
            std::erase_if(taken.Deeds, [](const CardDeed& deed) { return IsOfAnyCopy(deed.Kind); });
        // Added last, because the calls of CountCopies above must see the earlier copies and not
        // this one.
        m_Taken.push_back(std::move(taken));
    }

    std::string GetFigures(const BonusAbilitySetting& card) const override
    {
        // Searched from the back, so that of several copies the latest one's figures are told. A
        // card that was never taken gives an empty text.
        const auto last = std::ranges::find(m_Taken.rbegin(), m_Taken.rend(), card.GetGuid(),
            [](const Taken& taken) { return taken.Card.GetGuid(); });
        return last == m_Taken.rend() ? "" : last->Figures;
    }

    // Kinds appear in the order of the enum, since the sums are in a map, and those below 1 are
    // left out. If none reaches 1, the first kind is told with zero, so the player sees that the
    // card has done nothing yet. A card without any deeds gives an empty text.
    std::string GetDeeds(const BonusAbilitySetting& card) const override
    {
        const std::map<CardDeedKind, double> sums = SumUp(card);
        std::string text;
        for (const auto& [kind, sum] : sums)
            if (sum >= 1)
                text += (text.empty() ? "" : ", ") + Tell(kind, sum);
        if (!text.empty() || sums.empty())
            return text;
        return HasThorns(card) ? eng::translate("CARD_DID_NO_THORNS") : Tell(sums.begin()->first, 0);
    }

    std::string GetNews() const override
    {
        constexpr int FairWhile = 30; // seconds: sooner its deeds would say little of what it promised
        const int now = Service<GameplayService>().GetGameDuration();
        // From the latest card back to the first, until one has something to tell. At second 100 a
        // card taken at 80 is passed over, as 20 is less than 30, while one taken at 65 may be
        // told. Its sum still includes younger copies of the same card.
        for (size_t i = m_Taken.size(); i-- > 0;) {
            const BonusAbilitySetting& card = *m_Taken[i].Card;
            if (now - m_Taken[i].Second < FairWhile)
                continue;
            for (const auto& [kind, sum] : SumUp(card))
                if (sum >= 1)
                    return kind == CardDeedKind::Since // tells its time itself
                        ? NameCopies(card) + ": " + Tell(kind, sum)
                        : eng::format(eng::translate("CARDS_NEWS"), NameCopies(card), Tell(kind, sum));
        }
        return "";
    }

    // Tells what in the battle so far speaks for a card, whether or not it was taken: it finds the
    // deeds anew and doesn't look into m_Taken. The first deed decides between the wall and the
    // rest, while a Delay or Hurry counts at any position.
    std::string GetOccasion(const BonusAbilitySetting& card) const override
    {
        const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
        if (!bonuses || m_Walkers == 0) // before the first enemy there is nothing to tell
            return "";
        const std::vector<CardDeed> deeds = FindCardDeeds(Context(), *bonuses);
        if (deeds.empty())
            return "";
        const CardDeed& first = deeds.front();
        const bool isOfWall = first.Owner == GetWallOwner(Context());
        if (first.Kind == CardDeedKind::Spare || (first.Kind == CardDeedKind::Damage && isOfWall))
            return m_WallLoss > 0 ? Tell("CARDS_WALL_HIT", static_cast<double>(m_WallLoss))
                                  : eng::translate("CARDS_WALL_WHOLE");
        if (std::ranges::any_of(deeds, [](const CardDeed& deed) {
                return deed.Kind == CardDeedKind::Delay || deed.Kind == CardDeedKind::Hurry;
            })) {
            // Must be measured before Take, and the other walk after it, so that the difference is
            // what this card alone changes.
            const double now = GetWalk();
            WhatIf taken(Context());
            taken.Take(*bonuses);
            const double then = GetWalk();
            return TellAbout(then > now ? "CARDS_LATER" : "CARDS_SOONER", std::abs(then - now));
        }
        const int64_t done = Service<BattleInformationService>().GetDamage(first.Owner);
        if (!bonuses->m_Leader.IsEmpty())
            return Tell("CARDS_LEADER_DID", static_cast<double>(done));
        return bonuses->m_Unit.IsEmpty() || done <= 0
            ? ""
            : eng::format(eng::translate("CARDS_NEWS"), bonuses->m_Unit->GetItemName(),
                  Tell(CardDeedKind::All, static_cast<double>(done)));
    }

private:
    // One entry for each time a card is taken, so copies have entries of their own, and their
    // deeds carry the running sums.
    struct Taken {
        BonusAbilitySettingId Card;
        std::string Figures; // as they were told then
        std::vector<CardDeed> Deeds;
        int Second; // of the battle
    };

    // Kinds that would grow by the same event in each copy. Only the first copy keeps them;
    // otherwise SumUp would count one hit or push as often as the card was taken.
    static bool IsOfAnyCopy(CardDeedKind kind)
    {
        return kind == CardDeedKind::Since || kind == CardDeedKind::Damage || kind == CardDeedKind::Push
            || kind == CardDeedKind::Hold;
    }

    static std::string Tell(const char* term, double number)
    {
        return eng::format(
            eng::translate(term), FlyOverDamageFormatter::Format(static_cast<int64_t>(std::round(number))));
    }
    static std::string TellAbout(const char* term, double number)
    {
        return eng::format(eng::translate(term), FlyOverDamageFormatter::FormatEstimate(number));
    }
    static std::string Tell(CardDeedKind kind, double sum)
    {
        return kind == CardDeedKind::Share ? TellAbout(TermOf(kind), sum) : Tell(TermOf(kind), sum);
    }
    std::map<CardDeedKind, double> SumUp(const BonusAbilitySetting& card) const // of all its copies
    {
        // A deed that is still at 0 also makes an entry here. GetDeeds needs that to tell a card
        // that has done nothing yet from one that has no deeds.
        std::map<CardDeedKind, double> sums;
        for (const Taken& taken : m_Taken)
            if (taken.Card.GetGuid() == card.GetGuid())
                for (const CardDeed& deed : taken.Deeds)
                    sums[deed.Kind] += deed.Sum;
        return sums;
    }
    /// Shots may hurt the wall when whoever shot them can't be hurt any more.
    bool HasThorns(const BonusAbilitySetting& card) const
    {
        return std::ranges::any_of(m_Taken, [&](const Taken& taken) {
            return taken.Card.GetGuid() == card.GetGuid()
                && std::ranges::any_of(taken.Deeds, [&](const CardDeed& deed) {
                       return deed.Kind == CardDeedKind::Damage && deed.Cause == eng::Guid();
                   });
        });
    }
    int CountCopies(const BonusAbilitySetting& card) const
    {
        return static_cast<int>(std::ranges::count_if(
            m_Taken, [&](const Taken& taken) { return taken.Card.GetGuid() == card.GetGuid(); }));
    }
    std::string NameCopies(const BonusAbilitySetting& card) const // what is told of them is of all together
    {
        const int copies = CountCopies(card);
        return copies > 1 ? eng::format(eng::translate("CARD_COPIES"), copies, card.GetItemName())
                          : card.GetItemName();
    }

    /// Seconds that enemies need to the wall now, on average: not only the quick ones who came first.
    double GetWalk() const
    {
        // Figures are looked up once for each kind of enemy, but each enemy of the army counts in
        // the average, so common kinds weigh more.
        std::unordered_map<eng::Guid, double> speeds;
        double seconds = 0;
        int walkers = 0;
        for (const EnemySettingId& enemy : Service<EnemySpawnService>().GetArmy()) {
            const auto [known, isNew] = speeds.try_emplace(enemy.GetGuid());
            if (isNew)
                known->second = GetEnemyFigures(Context(), enemy).Speed;
            if (!Walks(known->second))
                continue;
            // With a way of 20 and speeds of 2, 2 and 5 that is 10 + 10 + 4 seconds, so 8 on
            // average. Those too slow to walk are left out above, which also keeps this from
            // dividing by zero.
            seconds += m_Way / known->second;
            ++walkers;
        }
        return walkers > 0 ? seconds / walkers : 0;
    }
    static bool Walks(double speed) { return speed > 0.1; } // units a second; eggs stay where they lie

    // --- what happens

    void ForEachDeed(const auto& act)
    {
        for (Taken& taken : m_Taken)
            for (CardDeed& deed : taken.Deeds)
                act(deed);
    }
    void Count(double amount, const auto& isFor)
    {
        ForEachDeed([&](CardDeed& deed) {
            if (isFor(deed))
                deed.Sum += amount * deed.Factor;
        });
    }

    // All and Since deeds of the attacker get the full damage. The same damage is then split a
    // second time between the card that brought the attack and the Share cards taken after it, so
    // the kinds overlap and mustn't be added to each other.
    void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit) override
    {
        if (hit >= 0)
            return; // enemies heal each other too
        const auto damage = -static_cast<double>(change);
        Count(damage, [&](const CardDeed& deed) {
            return (deed.Kind == CardDeedKind::All || deed.Kind == CardDeedKind::Since)
                && deed.Owner == owner;
        });
        const auto isCause = [&](const CardDeed& deed) {
            return deed.Kind == CardDeedKind::Damage && deed.Owner == owner && deed.Cause == action;
        };
        // Ends one past the last card with a matching Damage deed, or at 0 if there is none; then
        // all Share cards take part. Cards taken before that one get no share of its attack.
        size_t after = m_Taken.size(); // the card that lets them attack so
        while (after > 0 && std::ranges::none_of(m_Taken[after - 1].Deeds, isCause))
            --after;
        // The cause keeps what the later cards don't get. Of 100 damage with 20 shared out, it
        // counts 80 times its factor.
        Count(damage - ShareOut(owner, damage, after), isCause);
    }

    /// Among the cards that came later. Together they have as much as the damage would be less without all of
    /// them.
    double ShareOut(const eng::Guid& owner, double damage, size_t after)
    {
        // A Share deed with a default Guid as owner is for whoever is in m_Fighters, so damage by
        // traps doesn't count for it.
        const auto isFor = [&](const CardDeed& deed) {
            return deed.Kind == CardDeedKind::Share
                && (deed.Owner == eng::Guid() ? m_Fighters.contains(owner) : deed.Owner == owner);
        };
        const std::span<Taken> later = std::span(m_Taken).subspan(after);
        double all = 0;
        for (const Taken& taken : later)
            for (const CardDeed& deed : taken.Deeds)
                all += isFor(deed) ? deed.Factor : 0;
        // No later card has a share in it. Without this return the split below would divide by
        // zero.
        if (all == 0)
            return 0;
        // Factors work like logarithms of multipliers, so adding them means multiplying the
        // bonuses. A factor of 0.223 stands for 1.25 times the damage, and 1 - exp(-0.223) gives
        // 0.2: of 125 damage, 25 are owed to the card. Several cards split that part in proportion
        // to their factors.
        const double shared = damage * (1 - std::exp(-all));
        for (Taken& taken : later)
            for (CardDeed& deed : taken.Deeds)
                deed.Sum += isFor(deed) ? shared * deed.Factor / all : 0;
        return shared;
    }

    void EnemyHindered(const eng::Guid& owner, const eng::Guid& cause) override
    {
        Count(1, [&](const CardDeed& deed) {
            return (deed.Kind == CardDeedKind::Push || deed.Kind == CardDeedKind::Hold) && deed.Owner == owner
                && deed.Cause == cause;
        });
    }

    void EnemySpawned(EnemyBase& enemy) override
    {
        // Those that don't walk would spoil the average way and time, but their health still
        // counts for Weaken deeds.
        const double speed = enemy.AttackActionAgent().GetAgentAttributePower(m_MoveSpeed);
        if (Walks(speed))
            CountWalk(static_cast<double>(enemy.GetPosition().z), speed);
        Count(static_cast<double>(enemy.GetMaxHealth()),
            [](const CardDeed& deed) { return deed.Kind == CardDeedKind::Weaken; });
    }

    void CountWalk(double way, double speed)
    {
        // A running mean that needs no list: after 20, a way of 30 adds 10 / 2 and gives 25. The
        // count has to rise first, or the first enemy would divide by zero.
        m_Way += (way - m_Way) / ++m_Walkers;
        // Each deed has its own Times, because it averages only enemies that spawned after its
        // card was taken. With a walk of 10 seconds and a factor of 0.2 it tends to 2 seconds,
        // however many come.
        ForEachDeed([walk = way / speed](CardDeed& deed) {
            if (deed.Kind == CardDeedKind::Delay || deed.Kind == CardDeedKind::Hurry)
                deed.Sum += (walk * deed.Factor - deed.Sum) / ++deed.Times;
        });
    }

    void OnWallHurt(int64_t health)
    {
        // This total runs from the start of the battle, for GetOccasion, while a Spare deed counts
        // only losses after its card was taken.
        m_WallLoss += health;
        Count(static_cast<double>(health),
            [](const CardDeed& deed) { return deed.Kind == CardDeedKind::Spare; });
    }

    void UnitSpawned(UnitBase& unit) override
    {
        if (unit.UnitSetting().m_CardType != UnitCardType::Trap)
            m_Fighters.insert(unit.UnitSetting().GetGuid());
    }

    std::vector<Taken> m_Taken; // as they were taken, some more than once
    std::unordered_set<eng::Guid> m_Fighters; // weapons and heroes of this run
    int64_t m_WallLoss = 0; // of health and shield
    double m_Way = 0; // to the wall from where enemies come, on average
    int m_Walkers = 0; // of whom it is that
    AttributeSettingId m_MoveSpeed;
};

const RegisterService<CardLedger> Registered;

} // namespace
} // namespace Corvane
