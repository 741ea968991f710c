#include "abilities/attributes/AttributeSystemService.h"
#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/DamageASecond.h"
#include "cards/DescribeRise.h"
#include "cards/UpgradeSteps.h"
#include "cards/screens/ShownFigures.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelService.h"

namespace Corvane {
namespace {

class UpgradeAdvisor final : public IUpgradeAdvisor, public UsesContext {
public:
    std::optional<UpgradeAdvice> GetAdvice(bool bringsWeapon, const Fighters& fought) const override
    {
        auto& cards = Service<CardService>();
        const SideStrength now = Measure();
        const std::optional<Best> best = FindBest(now, bringsWeapon, fought);
        const int price = best ? CoinsOf(best->Step.Price) : 0,
                  timesPaid = price > 0 ? GetPurse() / price : 0;
        if (const UnitSettingId weapon = cards.GetBetterWeapon(); bringsWeapon && !weapon.IsEmpty()) {
            SideStrength then = now;
            then.Weapon = GetDamageASecond(Context(), *cards.GetCard(weapon));
            if (!best || !best->CanPay || best->Gain <= then.GainOver(now))
                return UpgradeAdvice{.Kind = UpgradeKind::OtherWeapon,
                    .Thing = weapon.GetGuid(),
                    .Name = weapon->GetItemName(),
                    .Gain = DescribeRise("ADVICE_DAMAGE",
                        cards.GetUnitSettingsID(cards.GetEquipped())->GetItemName() + " → "
                            + weapon->GetItemName(),
                        now.Weapon, then.Weapon),
                    .TimesPaid = timesPaid};
        }
        if (const double gain = GetGemGain(now, bringsWeapon);
            gain > 0 && (!best || !best->CanPay || best->Gain <= gain))
            return UpgradeAdvice{.Kind = UpgradeKind::Jewels};
        if (!best)
            return {};
        const UpgradeStep& step = best->Step;
        return UpgradeAdvice{
            step.Kind, step.Thing, step.Name, Describe(now, step.Rise), best->CanPay, best->Gain, timesPaid};
    }

    std::string DescribeNextLevel(const eng::Guid& thing) const override
    {
        for (const UpgradeStep& step : GetUpgradeSteps(Context()))
            if (step.Thing == thing)
                return Describe(Measure(), step.Rise);
        return "";
    }

    std::string DescribeGem(int uid) const override
    {
        const auto& gear = Service<CharacterInventoryService>();
        const GemInventoryItem* gem = gear.GetGem(uid);
        if (!gem)
            return "";
        const auto worn = gear.GetEquippedGems(gem->GetEquipSlot());
        if (std::ranges::find(worn, uid) != worn.end())
            return Describe(Measure(RiseOf(*gem, -1)), Measure());
        const std::optional<int> socket = gear.FindSocket(*gem);
        return socket ? Describe(Measure(), MeasureWith(*gem, gear.GetGem(*socket))) : "";
    }

    std::string DescribeBonus(const AttributeProvider& bonus) const override
    {
        return Describe(Measure(), Measure({.Card = {}, .Bonus = bonus}));
    }

    std::string DescribeQuickUpgrade() const override
    {
        const auto& worn = Service<CharacterInventoryService>();
        SideRise rise;
        for (const auto& [slot, levels] : worn.GetQuickUpgradeCost().Levels)
            AddGearLevels(rise, *worn.GetEquipment(slot), levels);
        return Describe(Measure(), rise);
    }

    std::string DescribeChange(const std::function<void()>& change) const override
    {
        const SideStrength before = Measure();
        change();
        return DescribeAll(before, Measure());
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
    };
    /// For its coins, but what costs less than a small part of the purse saves nothing worth having. What can
    /// be paid now goes first.
    std::optional<Best> FindBest(const SideStrength& now, bool bringsWeapon, const Fighters& fought) const
    {
        constexpr double Absent = 0.5; // for who wasn't there, and may not come next time either
        constexpr int SmallPart = 5;
        const int purse = GetPurse();
        std::optional<Best> best;
        double most = 0;
        for (const UpgradeStep& step : GetUpgradeSteps(Context())) {
            const bool canPay = Service<IInventoryController>().HasEnoughItems(step.Price);
            if (!canPay && (!LacksOnlyCoins(step.Price) || (best && best->CanPay)))
                continue;
            const double gain = Measure(step.Rise).GainOver(now, bringsWeapon),
                         chance = IsAbsent(step.Rise.Card, fought) ? Absent : 1,
                         worth = chance * gain / std::max({CoinsOf(step.Price), purse / SmallPart, 1});
            if (worth <= 0 || (best && canPay == best->CanPay && worth <= most))
                continue;
            best = Best{step, gain, canPay};
            most = worth;
        }
        return best;
    }
    static bool IsAbsent(const UnitSettingId& card, const Fighters& fought)
    {
        return !fought.empty() && !card.IsEmpty() && std::ranges::find(fought, card) == fought.end();
    }
    /// Of all that would be set in.
    double GetGemGain(const SideStrength& now, bool bringsWeapon) const
    {
        const auto& gear = Service<CharacterInventoryService>();
        double gain = 0;
        for (const auto& [gem, replaced] : gear.PlanBestGems())
            gain += MeasureWith(*gem, gear.GetGem(replaced)).GainOver(now, bringsWeapon);
        return gain;
    }
    SideStrength MeasureWith(const GemInventoryItem& gem, const GemInventoryItem* replaced) const
    {
        if (!replaced)
            return Measure(RiseOf(gem, 1));
        auto& system = Service<AttributeSystemService>();
        const SideRise gone = RiseOf(*replaced, -1);
        system.RegisterProvider(gone.Bonus);
        const eng::Subscription onlyHere([&] { system.UnRegisterProvider(gone.Bonus); });
        return Measure(RiseOf(gem, 1));
    }
    SideRise RiseOf(const GemInventoryItem& gem, int count) const // -1: without it
    {
        const GemRarityInfo& info = gem.GetGemRarityInfo();
        SideRise rise;
        rise.Bonus.Initialize(AttributeGroupId{info.GetAttrGroupId()});
        for (const ItemAttribute& attribute : info.ItemAttributeData)
            rise.Add(attribute, Service<IUserLevelService>().GetLevel(), count);
        return rise;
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
        for (const InventoryItemCreateData& part : price)
            sum += part.Sid == coins ? part.Count : 0;
        return sum;
    }
    bool LacksOnlyCoins(ItemList price) const
    {
        std::erase_if(price, [&](const InventoryItemCreateData& part) {
            return part.Sid == Settings<ItemSettingsCollection>().CoinID;
        });
        return Service<IInventoryController>().HasEnoughItems(price);
    }

    // --- in words

    std::string Describe(const SideStrength& now, const SideRise& rise) const
    {
        if (rise.Card.IsEmpty())
            return Describe(now, Measure(rise));
        const UnitInventoryItem& card = *Service<CardService>().GetCard(rise.Card);
        if (rise.Card->m_CardType == UnitCardType::Trap)
            return DescribeRise("ADVICE_TRAP", rise.Card->GetItemName(), GetTrapDamage(Context(), card),
                GetTrapDamage(Context(), card, 1));
        const double damage = GetDamageASecond(Context(), card), then = GetDamageASecond(Context(), card, 1);
        return damage > 0 ? DescribeRise("ADVICE_DAMAGE", rise.Card->GetItemName(), damage, then) : "";
    }
    /// The first that changes.
    std::string Describe(const SideStrength& now, const SideStrength& then) const
    {
        const std::string all = DescribeAll(now, then);
        return all.substr(0, all.find('\n'));
    }
    /// A line for each that changes. Traps never rise alone.
    std::string DescribeAll(const SideStrength& now, const SideStrength& then) const
    {
        std::string lines;
        const auto add = [&lines](const char* term, const std::string& who, double before, double after) {
            constexpr double Least = 0.001; // a share that one could see
            if (std::abs(after - before) > before * Least)
                lines += (lines.empty() ? "" : "\n") + DescribeRise(term, who, before, after);
        };
        auto& cards = Service<CardService>();
        if (now.Weapon > 0)
            add("ADVICE_DAMAGE", cards.GetUnitSettingsID(cards.GetEquipped())->GetItemName(), now.Weapon,
                then.Weapon);
        add("ADVICE_DAMAGE", eng::translate("ADVICE_HEROES"), now.Heroes, then.Heroes);
        add("ADVICE_HEALTH", eng::translate("ADVICE_WALL"), now.Wall, then.Wall);
        add("ADVICE_SHIELD", eng::translate("ADVICE_WALL"), now.Shield, then.Shield);
        add("ADVICE_WALL_SHOTS", eng::translate("ADVICE_WALL"), now.WallShots, then.WallShots);
        return lines;
    }
};

const RegisterService<UpgradeAdvisor> Registered;

} // namespace
} // namespace Corvane
