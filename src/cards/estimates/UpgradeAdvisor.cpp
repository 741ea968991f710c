/*
 * Finds the upgrade that helps the side most for its coins, and puts into words what upgrades,
 * gems and bonuses change. Nearly all answers take the same path: the side is measured as it is,
 * then again under a supposed change, and FindChanges turns the two into a list of figures that
 * Describe writes as lines. Cards are the exception, as they are told by their own damage. A
 * supposed change holds while its WhatIf lives, so the measurement it is compared with must be
 * taken before that.
 */
#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "battle/GameplayCommonSetting.h"
#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/DescribeRise.h"
#include "cards/estimates/ShownFigures.h"
#include "cards/estimates/UpgradeSteps.h"
#include "cards/estimates/WhatIf.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageStrength.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelService.h"

namespace Corvane {
namespace {

class UpgradeAdvisor final : public IUpgradeAdvisor, public UsesContext {
public:
    std::optional<UpgradeAdvice> GetAdvice(
        bool bringsWeapon, const std::optional<Fighters>& fought) const override
    {
        auto& cards = Service<CardService>();
        SideStrength now = Measure();
        if (!bringsWeapon)
            now.Weapon = 0; // the next one that is drawn may be any: what is told must hold for all
        const std::optional<Best> best = FindBest(now, bringsWeapon, fought);
        // Whole times only: a purse of 5000 and a price of 900 give 5. A best step that costs no
        // coins gives 0, which also keeps the division from a zero price.
        const int price = best ? CoinsOf(best->Step.Price) : 0,
                  timesPaid = price > 0 ? GetPurse() / price : 0;
        if (const UnitSettingId weapon = cards.GetBetterWeapon(); bringsWeapon && !weapon.IsEmpty()) {
            SideStrength then = now;
            then.Weapon = GetDamageASecond(Context(), *cards.GetCard(weapon));
            // No price is weighed for another weapon, so the plain gains are compared, not the
            // gain for each coin. The weapon wins a tie, and also wins over a step that can't be
            // paid yet.
            if (!best || !best->CanPay || best->Gain <= then.GainOver(now))
                return UpgradeAdvice{.Kind = UpgradeKind::OtherWeapon,
                    .Thing = weapon.GetGuid(),
                    .Name = weapon->GetItemName(),
                    .Gain
                    = DescribeRise("ADVICE_DAMAGE", NameWeapons(now.InHand, weapon), now.Weapon, then.Weapon),
                    .TimesPaid = timesPaid};
        }
        // Jewels are judged like the weapon, but only after it: where both would beat the best
        // step, the weapon is told.
        if (const double gain = GetGemGain(now, bringsWeapon);
            gain > 0 && (!best || !best->CanPay || best->Gain <= gain))
            return UpgradeAdvice{.Kind = UpgradeKind::Jewels};
        if (!best)
            return {};
        UpgradeAdvice advice = AdviceOf(*best);
        advice.TimesPaid = timesPaid;
        return advice;
    }

    std::string DescribeNextLevel(const eng::Guid& thing) const override
    {
        // The steps are worked out anew for each question. A thing without a step gets an empty
        // text.
        for (const UpgradeStep& step : GetUpgradeSteps(Context()))
            if (step.Thing == thing)
                return DescribeAll(step.Rise);
        return "";
    }

    std::string DescribeWallShots() const override
    {
        SideRise level;
        level.WallLevels = 1;
        // Every figure of the wall may change with its level, so the one about shots is picked
        // from the list.
        for (const Change& change : FindChanges(Measure(), Measure(level)))
            if (IsOfWallShots(change))
                return Describe(change);
        return "";
    }

    std::string DescribeGem(int uid) const override
    {
        const auto& gear = Service<CharacterInventoryService>();
        const GemInventoryItem* gem = gear.GetGem(uid);
        if (!gem)
            return "";
        const auto worn = gear.GetEquippedGems(gem->GetEquipSlot());
        const bool isWorn = std::ranges::find(worn, uid) != worn.end();
        // A gem that isn't worn needs a socket to be tried in; without one there is nothing to
        // tell.
        const std::optional<int> socket = isWorn ? uid : Service<BestGems>().FindSocket(*gem);
        if (!socket)
            return "";
        struct Outcome {
            SideStrength Side;
            double OfOne; // whom alone it strengthens
        };
        const GemRarityInfo& info = gem->GetGemRarityInfo();
        const UnitInventoryItem* card
            = info.IsUnitGroup() ? Service<CardService>().GetCard(info.UnitId) : nullptr;
        // Taken twice, with and without the gem. A card that is missing or still locked counts as
        // 0 both times, so the gem is then told by the whole side.
        const auto measure
            = [&] { return Outcome{Measure(), card && card->IsUnlocked() ? GetDamage(*card) : 0}; };
        // A worn gem is already part of the first measurement, so the second supposes -1 in its
        // place. The swap below then makes "before" the side without the gem in both cases, and a
        // gem that helps reads as a rise.
        Outcome before = measure(), after = With({{isWorn ? -1 : uid, *socket}}, measure);
        if (isWorn)
            std::swap(before, after);
        // Where the gem's own card changes, that is told, even if the side's figures change too.
        // Exact comparison will do, since both values come from the same calculation.
        if (before.OfOne != after.OfOne)
            return Describe(ChangeOf(*info.UnitId, before.OfOne, after.OfOne));
        const std::optional<Change> most = FindMost(FindChanges(before.Side, after.Side));
        return most ? Describe(*most) : "";
    }

    std::string DescribeBonus(const AttributeProvider& bonus) const override
    {
        return DescribeAll(SideRise{.Card = {}, .Bonus = bonus});
    }

    std::string DescribeOnTop(const BasicAttributeProviderSetting& bonus) const override
    {
        constexpr double Least = 0.05; // a difference that one could see
        if (bonus.Attributes.empty())
            return "";
        const auto& [kind, value] = bonus.Attributes.front();
        const auto* pace = eng::as<const BonusMultiplyAttributeSetting>(kind.GetSettings());
        if (!pace || !pace->m_OfPause)
            return "";
        // The value is divided by what the player's group has left of the pause. If its bonuses
        // sum to -0.2, the share is 1 / 0.8 = 1.25, and a value of 10 is told as 12.5. A sum of
        // -0.04 gives 1.04, too close to 1 to be told.
        const double share = 1
            / (1
                + Service<AttributeSystemService>().GetGroupsAttributePower(
                    *pace, {Settings<GameplayCommonSetting>().PlayerGroupId}));
        if (std::abs(share - 1) <= Least)
            return "";
        const std::string added = kind->FormatData(share * value, 1, {.OnlyValue = true});
        return eng::format(eng::translate("ADVICE_ON_TOP"), eng::percentForPlayer(added));
    }

    std::string DescribeExchange(const Bonuses& gained, const Bonuses& lost, int level) const override
    {
        // Must come before the exchange is supposed, or both measurements would hold it and
        // nothing would seem to change.
        const SideStrength now = Measure();
        WhatIf exchanged(Context());
        for (const BasicAttributeProviderSetting& bonus : gained)
            exchanged.Add(bonus, level);
        // The same bonus at the same level with -1 takes away what it gave.
        for (const BasicAttributeProviderSetting& bonus : lost)
            exchanged.Add(bonus, level, -1);
        return DescribeAll(FindChanges(now, Measure()));
    }

    std::string DescribeQuickUpgrade() const override { return DescribeAll(GetQuickRise()); }

    std::optional<UpgradeAdvice> GetBetterThanQuickUpgrade() const override
    {
        constexpr double Clearly = 1.2;
        const SideStrength now = Measure();
        // Both sides of the comparison go through GetWorth, so they are held to the same smallest
        // price. With a purse of 3000, gear that gains 0.06 for 600 coins is worth 0.0001 a coin;
        // a step that gains 0.03 for 200 is worth 0.00015 and passes the 0.00012 that is asked
        // for.
        const double gear = GetWorth(Measure(GetQuickRise()).GainOver(now),
            Service<CharacterInventoryService>().GetQuickUpgradeCost().Coins);
        const std::optional<Best> best = FindBest(now, true, {});
        // Only the single best step is looked at: if that is gear, the answer is none, even where
        // another kind would come second.
        if (!best || !best->CanPay || best->Step.Kind == UpgradeKind::Gear || best->Description.empty()
            || GetWorth(best->Gain, CoinsOf(best->Step.Price)) <= Clearly * gear)
            return {};
        return AdviceOf(*best);
    }

    std::function<std::string()> Remember() const override
    {
        // The side is measured once here and kept in the function; the second measurement is taken
        // anew at each call. It also keeps a pointer to this advisor, so it must not be called
        // after the advisor is gone.
        return [this, before = Measure()] { return DescribeAll(FindChanges(before, Measure())); };
    }

    double GetWeaponDamage() const override
    {
        auto& cards = Service<CardService>();
        const UnitInventoryItem* weapon = cards.GetCard(cards.GetEquipped());
        return weapon ? GetDamageASecond(Context(), *weapon) : 0;
    }

private:
    struct Best {
        UpgradeStep Step;
        double Gain;
        bool CanPay;
        std::string Description;
    };
    static UpgradeAdvice AdviceOf(const Best& best)
    {
        const UpgradeStep& step = best.Step;
        // Filled by position: a new field in the middle of UpgradeAdvice would shift these.
        // TimesPaid is left at 0 for GetAdvice to set.
        return {step.Kind, step.Thing, step.Name, step.Level, best.Description, best.CanPay, best.Gain};
    }
    /// For its coins, but what costs less than a small part of the purse saves nothing worth having.
    double GetWorth(double gain, int coins) const
    {
        constexpr int SmallPart = 15;
        // With a purse of 3000 the least price is 200, so a step for 50 coins is treated as one
        // for 200. The 1 keeps an empty purse and a free step from dividing by zero.
        return gain / std::max({coins, GetPurse() / SmallPart, 1});
    }
    SideRise GetQuickRise() const
    {
        const auto& worn = Service<CharacterInventoryService>();
        SideRise rise;
        // The levels of all pieces go into one rise, so they are measured together.
        for (const auto& [slot, levels] : worn.GetQuickUpgradeCost().Levels)
            AddGearLevels(rise, *worn.GetEquipment(slot), levels);
        return rise;
    }
    /// What can be paid now goes first.
    std::optional<Best> FindBest(
        const SideStrength& now, bool bringsWeapon, const std::optional<Fighters>& fought) const
    {
        constexpr double Absent = 0.5; // for who wasn't there, and may not come next time either
        constexpr double Felt = 0.02; // of the figure that rises most
        constexpr double Helps = 0.01; // of the whole side: a doubled shield may be little beside its wall
        std::optional<Best> best;
        double most = 0;
        for (const UpgradeStep& step : GetUpgradeSteps(Context())) {
            if (IsReplacedSoon(step.Rise.Card) || IsEnough(step.Rise.Card))
                continue;
            const bool canPay = Service<IInventoryController>().HasEnoughItems(step.Price);
            // What can't be paid is kept only if nothing but coins is lacking, and only until
            // something payable is found. This stands before the measurement, which is the costly
            // part of the loop.
            if (!canPay && (!LacksOnlyCoins(step.Price) || (best && best->CanPay)))
                continue;
            const SideStrength then = Measure(step.Rise);
            const double gain = then.GainOver(now, bringsWeapon),
                         chance = fought && IsAbsent(step.Rise.Card, *fought) ? Absent : 1,
                         worth = chance * GetWorth(gain, CoinsOf(step.Price));
            // Worth is compared only among steps that are alike in being payable. Where they
            // differ, the new one must be the payable one, because of the check above, and it
            // replaces the best whatever the two are worth. Of equals the first stays.
            if (worth <= 0 || (best && canPay == best->CanPay && worth <= most))
                continue;
            const std::optional<Change> change
                = FindMost(step.Rise.Card.IsEmpty() ? FindChanges(now, then) : FindChanges(step.Rise.Card));
            const bool isOneOfMany = !step.Rise.Card.IsEmpty(); // who never moves the whole side
            // After a battle a step must show a figure that moves by at least a fiftieth. One that
            // isn't for a card must also lift the whole side by a hundredth. Without a battle
            // neither is asked, so the description may stay empty.
            if (fought && (!change || change->Share() < Felt || (gain < Helps && !isOneOfMany)))
                continue;
            // Gain is kept without the chance and the price, since callers compare it with gains
            // of their own.
            best = Best{step, gain, canPay, change ? Describe(*change) : ""};
            most = worth;
        }
        return best;
    }
    /// A trap that fells whoever comes in the next stages.
    bool IsEnough(const UnitSettingId& card) const
    {
        // The card type is checked first, so the stage is worked out for traps alone.
        return !card.IsEmpty() && card->m_CardType == UnitCardType::Trap
            && GetLastStageFelledBy(Context(), GetDamage(*Service<CardService>().GetCard(card)))
            > Service<CastleService>().GetMainCastleProgressionLevel();
    }
    /// The player's next level brings a new weapon.
    bool IsReplacedSoon(const UnitSettingId& card) const
    {
        const auto& cards = Service<CardService>();
        const int next = Service<IUserLevelService>().GetLevel() + 1;
        // At level 7, a locked weapon that opens at level 8 rules out the steps of all weapons,
        // not just of the one in hand.
        return !card.IsEmpty() && card->m_CardType == UnitCardType::Weapon
            && std::ranges::any_of(
                cards.GetCompleteCardList(UnitCardType::Weapon, CardService::Unlocked::Any), [&](int uid) {
                    return !cards.GetCard(uid)->IsUnlocked()
                        && cards.GetUnitSettingsID(uid)->m_UnlockLevel == next;
                });
    }
    static bool IsAbsent(const UnitSettingId& card, const Fighters& fought)
    {
        return !card.IsEmpty() && std::ranges::find(fought, card) == fought.end();
    }
    /// Of all that would be set in.
    double GetGemGain(const SideStrength& now, bool bringsWeapon) const
    {
        const std::vector<GemMove>& moves = Service<BestGems>().Plan();
        // An empty plan is answered without measuring the side again.
        return moves.empty() ? 0 : With(moves, [this] { return Measure(); }).GainOver(now, bringsWeapon);
    }
    /// What `measure` finds after them.
    template <class Measurement>
    std::invoke_result_t<Measurement> With(
        const std::vector<GemMove>& moves, const Measurement& measure) const
    {
        // One WhatIf takes all moves, so they are measured together. It ends only after the result
        // has been taken, which is why `measure` is called in here and must return a value of its
        // own.
        WhatIf after(Context());
        for (const GemMove& move : moves)
            Suppose(after, Context(), move);
        return measure();
    }
    SideStrength Measure(const SideRise& rise = {}) const { return SideStrength::Measure(Context(), rise); }
    int GetPurse() const
    {
        return Service<IInventoryController>().GetItemsCountByID(Settings<ItemSettingsCollection>().CoinID);
    }
    int CoinsOf(const ItemList& price) const
    {
        const ItemSettingsID& coins = Settings<ItemSettingsCollection>().CoinID;
        int sum = 0;
        // Other items in a price count as nothing here, so a price without coins gives 0.
        for (const InventoryItemCreateData& part : price)
            sum += part.Sid == coins ? part.Count : 0;
        return sum;
    }
    bool LacksOnlyCoins(ItemList price) const
    {
        // Works on its own copy of the price, from which the coins are struck before the rest is
        // looked for.
        std::erase_if(price, [&](const InventoryItemCreateData& part) {
            return part.Sid == Settings<ItemSettingsCollection>().CoinID;
        });
        return Service<IInventoryController>().HasEnoughItems(price);
    }

    // --- in words

    struct Change {
        const char* Term;
        std::string Who;
        double Now, Then;
        // A loss weighs as much as an equal rise. What was 0 before has a share of 0, however much
        // it becomes.
        double Share() const { return std::abs(GainOf(Now, Then)); }
    };
    std::string DescribeAll(const SideRise& rise) const
    {
        return DescribeAll(
            rise.Card.IsEmpty() ? FindChanges(Measure(), Measure(rise)) : FindChanges(rise.Card));
    }
    /// At once for a trap, else a second.
    double GetDamage(const UnitInventoryItem& card, int levelsAbove = 0) const
    {
        return card.GetSettings<BaseUnitSetting>()->m_CardType == UnitCardType::Trap
            ? GetTrapDamage(Context(), card, levelsAbove)
            : GetDamageASecond(Context(), card, levelsAbove);
    }
    static Change ChangeOf(const BaseUnitSetting& unit, double now, double then)
    {
        return {unit.m_CardType == UnitCardType::Trap ? "ADVICE_TRAP" : "ADVICE_DAMAGE", unit.GetItemName(),
            now, then};
    }
    /// The one that changes by the largest share; of near equals the first.
    static std::optional<Change> FindMost(const std::vector<Change>& changes)
    {
        constexpr double Clearly = 1.1;
        std::optional<Change> most;
        for (const Change& change : changes)
            if (!most || change.Share() > most->Share() * Clearly)
                most = change;
        return most;
    }
    /// A line for each.
    static std::string DescribeAll(const std::vector<Change>& changes)
    {
        std::string lines;
        for (const Change& change : changes)
            lines += (lines.empty() ? "" : "\n") + Describe(change);
        return lines;
    }
    /// Only one where it stays in hand.
    static std::string NameWeapons(const UnitSettingId& now, const UnitSettingId& then)
    {
        return now->GetItemName() + (then == now ? "" : " → " + then->GetItemName());
    }
    /// By a level of that card.
    std::vector<Change> FindChanges(const UnitSettingId& unit) const
    {
        const UnitInventoryItem& card = *Service<CardService>().GetCard(unit);
        const double damage = GetDamage(card);
        // A card without damage gives an empty list, as there is nothing to compare the next level
        // with.
        return damage > 0 ? std::vector{ChangeOf(*unit, damage, GetDamage(card, 1))} : std::vector<Change>();
    }
    /// Traps never rise alone.
    std::vector<Change> FindChanges(const SideStrength& now, const SideStrength& then) const
    {
        // The name is asked for only if there is weapon damage, since an empty id has no name to
        // give. Without it the same value goes into both figures below, and the line drops out
        // with those that don't change.
        const std::string weapon = now.Weapon > 0 ? NameWeapons(now.InHand, then.InHand) : "",
                          wall = eng::translate("ADVICE_WALL");
        std::vector<Change> changes{
            {"ADVICE_DAMAGE", weapon, now.Weapon, now.Weapon > 0 ? then.Weapon : now.Weapon},
            {"ADVICE_DAMAGE", eng::translate("ADVICE_HEROES"), now.Heroes, then.Heroes},
            {"ADVICE_HEALTH", wall, now.Wall, then.Wall}, {"ADVICE_SHIELD", wall, now.Shield, then.Shield},
            {WallShots, wall, now.WallShots, then.WallShots}};
        std::erase_if(changes, [](const Change& change) {
            constexpr double Least = 0.001; // a share that one could see
            // Measured against the present figure: 1000 must move by more than 1. From 0 any rise
            // is kept, and 0 that stays 0 is dropped.
            return std::abs(change.Then - change.Now) <= change.Now * Least;
        });
        return changes;
    }
    // Compares the text and not the pointer, as equal literals need not share an address.
    static bool IsOfWallShots(const Change& change) { return std::string_view(change.Term) == WallShots; }
    static std::string Describe(const Change& change)
    {
        if (!IsOfWallShots(change))
            return DescribeRise(change.Term, change.Who, change.Now, change.Then);
        if (change.Now <= 0)
            return eng::translate("ADVICE_WALL_SHOOTS");
        if (change.Then > 2 * change.Now) // of next to nothing: "+830%" reads like a mistake
            return eng::translate("ADVICE_WALL_HITS");
        // From 40 to 43 reads +7.5 and from 40 to 48 reads +20, since decimals are written only
        // below 10. A loss brings its own minus sign.
        const double percent = 100 * GainOf(change.Now, change.Then);
        return eng::format(eng::translate(WallShots),
            eng::percentForPlayer((percent > 0 ? "+" : "")
                + eng::formatForPlayer(std::abs(percent) < 10 ? "{0:0.#}" : "{0:0}", percent)));
    }
    /// Has no figure of its own: that depends on how many enemies come near.
    static constexpr const char* WallShots = "ADVICE_WALL_SHOTS";
};

// Its constructor runs when the program starts; nothing else in here creates the advisor.
const RegisterService<UpgradeAdvisor> Registered;

} // namespace
} // namespace Corvane
