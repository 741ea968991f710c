#include "abilities/attributes/AttributeSystemService.h"
#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/DamageASecond.h"
#include "cards/IUpgradeAdvisor.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkillSetting.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelService.h"

#include <numeric>

namespace Corvane {
namespace {

/// What the player's side would have more of.
struct Rise {
    UnitSettingId Card; // a level; may be none
    AttributeProvider Bonus; // for a group; may be for nobody
    double WallHealth = 0;

    void Add(const ItemAttribute& attribute, int level, double times = 1)
    {
        const AttributeSettings& kind = *attribute.Sid.operator->();
        Bonus.AddPower(kind, times * kind.GeneratePower(level, attribute.V));
    }
};

/// The next level of something.
struct Step {
    UpgradeKind Kind;
    eng::Guid Thing;
    std::string Name;
    ItemList Price;
    Corvane::Rise Rise{};
};

struct Strength {
    double Weapon = 0, Heroes = 0; // damage a second
    double Wall = 0; // health
};

/// 0.1 for a tenth more. What has been nothing doesn't count.
double Gain(double now, double then)
{
    return now > 0 ? then / now - 1 : 0;
}
/// Of a whole battle: the three count by what they do there.
double Gain(const Strength& now, const Strength& then)
{
    return 0.5 * Gain(now.Weapon, then.Weapon) + 0.35 * Gain(now.Heroes, then.Heroes)
        + 0.4 * Gain(now.Wall, then.Wall);
}

class UpgradeAdvisor final : public IUpgradeAdvisor, public UsesContext {
public:
    std::optional<UpgradeAdvice> GetAdvice() const override
    {
        auto& cards = Service<CardService>();
        if (const UnitSettingId weapon = cards.GetBetterWeapon(); !weapon.IsEmpty())
            return UpgradeAdvice{UpgradeKind::OtherWeapon, weapon.GetGuid(), weapon->GetItemName(),
                Describe("ADVICE_DAMAGE", weapon->GetItemName(),
                    GetDamageASecond(Context(), *cards.GetCard(cards.GetEquipped())),
                    GetDamageASecond(Context(), *cards.GetCard(weapon)))};
        if (Service<CharacterInventoryService>().CanEquipBetterGems())
            return UpgradeAdvice{.Kind = UpgradeKind::Jewels};
        const Strength now = Measure({});
        const std::vector<Step> steps = GetSteps();
        const Step* best = nullptr;
        double most = 0;
        bool canPayBest = false;
        for (const Step& step : steps) {
            const double worth = Gain(now, Measure(step.Rise)) / std::max(CoinsOf(step.Price), 1);
            const bool canPay = Service<IInventoryController>().HasEnoughItems(step.Price);
            if (worth <= 0 || (!canPay && !LacksOnlyCoins(step.Price)))
                continue;
            if (best && (canPay == canPayBest ? worth <= most : canPayBest))
                continue;
            best = &step;
            most = worth;
            canPayBest = canPay;
        }
        if (!best)
            return {};
        return UpgradeAdvice{best->Kind, best->Thing, best->Name, Describe(now, best->Rise), canPayBest};
    }

    std::string DescribeNextLevel(const eng::Guid& thing) const override
    {
        for (const Step& step : GetSteps())
            if (step.Thing == thing)
                return Describe(Measure({}), step.Rise);
        return "";
    }

    std::string DescribeGem(int uid) const override
    {
        const auto& gear = Service<CharacterInventoryService>();
        const GemInventoryItem* gem = gear.GetGem(uid);
        if (!gem)
            return "";
        const GemRarityInfo& info = gem->GetGemRarityInfo();
        const auto worn = gear.GetEquippedGems(gem->GetEquipSlot());
        const bool isWorn = std::ranges::find(worn, uid) != worn.end();
        Rise rise;
        rise.Bonus.Initialize(AttributeGroupId{info.GetAttrGroupId()});
        for (const ItemAttribute& attribute : info.ItemAttributeData)
            rise.Add(attribute, PlayerLevel(), isWorn ? -1 : 1);
        const Strength now = Measure({}), then = Measure(rise);
        return isWorn ? Describe(then, now) : Describe(now, then);
    }

    double GetWeaponDamage() const override
    {
        auto& cards = Service<CardService>();
        const UnitInventoryItem* weapon = cards.GetCard(cards.GetEquipped());
        return weapon ? GetDamageASecond(Context(), *weapon) : 0;
    }

private:
    int PlayerLevel() const { return Service<IUserLevelService>().GetLevel(); }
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

    // --- what could rise

    std::vector<Step> GetSteps() const
    {
        std::vector<Step> steps;
        AddCards(steps);
        AddGear(steps);
        AddCastleSkills(steps);
        AddWall(steps);
        return steps;
    }

    void AddCards(std::vector<Step>& steps) const
    {
        auto& cards = Service<CardService>();
        std::vector<int> fighters
            = cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Only);
        fighters.push_back(cards.GetEquipped());
        for (const int uid : fighters) {
            const UnitInventoryItem* card = cards.GetCard(uid);
            if (!card || card->GetSettings<BaseUnitSetting>()->ReachedMaxLevel(card->GetLevel()))
                continue;
            const UnitSettingId unit = cards.GetUnitSettingsID(uid);
            steps.push_back({UpgradeKind::Card, unit.GetGuid(), unit->GetItemName(), cards.GetPrice(uid)});
            steps.back().Rise.Card = unit;
        }
    }

    void AddGear(std::vector<Step>& steps) const
    {
        const auto& worn = Service<CharacterInventoryService>();
        for (const EquipmentSlotType slot : AllEquipmentSlots)
            if (const EquipmentInventoryItem* item = worn.GetEquipment(slot)) {
                const auto& gear = *item->GetSettings<EquipmentSetting>();
                Step& step = steps.emplace_back(
                    UpgradeKind::Gear, gear.GetGuid(), gear.GetItemName(), worn.GetEquipUpgradeCost(slot));
                step.Rise.Bonus.Initialize(gear.AttributeGroupId);
                for (const ItemAttribute& attribute : gear.ItemAttributeData) {
                    step.Rise.Add(attribute, item->GetLevel() + 1);
                    step.Rise.Add(attribute, item->GetLevel(), -1);
                }
            }
    }

    void AddCastleSkills(std::vector<Step>& steps) const
    {
        const auto& skills = Service<CastleSkillService>();
        if (!skills.AreSkillsUnlocked())
            return;
        for (const CastleSkillSettingId& skill : skills.GetAllSkills())
            if (const SkillLook look = skills.GetLook(skill.GetGuid()); look.IsUnlocked) {
                Step& step
                    = steps.emplace_back(UpgradeKind::CastleSkill, skill.GetGuid(), look.Next, look.Price);
                step.Rise.Bonus.Initialize(skill->AttributeGroupId);
                step.Rise.Add(skill->Attributes, PlayerLevel());
            }
    }

    void AddWall(std::vector<Step>& steps) const
    {
        auto& walls = Service<WallSkinService>();
        auto& skills = Service<WallSkillService>();
        const WallSkinSettingsId wall = walls.GetEquipped();
        if (wall.IsEmpty() || !skills.AreSkillsUnlocked())
            return;
        if (!walls.MaxLevelReached()) {
            steps.push_back({UpgradeKind::Wall, {}, eng::translate("ADVICE_WALL"), walls.GetLevelPrice()});
            steps.back().Rise.WallHealth = wall->m_HealthAttribute.HealthPerLevel;
        }
        for (const WallSkillSettingId& skill : wall->m_SkillSettingIds) {
            const SkillLook look = skills.GetLook(skill.GetGuid());
            if (!look.IsUnlocked || look.Price.empty())
                continue;
            Step& step = steps.emplace_back(UpgradeKind::WallSkill, skill.GetGuid(), look.Next, look.Price);
            AddTier(step.Rise, *wall.operator->(), skill->GetItemAttributeSetup(look.Level + 1), 1);
            AddTier(step.Rise, *wall.operator->(), skill->GetItemAttributeSetup(look.Level), -1);
        }
    }
    void AddTier(Rise& rise, const WallSkinSetting& wall, const WallSkillTierSetup& tier, double times) const
    {
        if (!tier.m_UWA && !rise.Bonus.Group().IsValid())
            rise.Bonus.Initialize(tier.AttrGroupId);
        for (const ItemAttribute& attribute : tier.m_Attributes)
            if (!tier.m_UWA)
                rise.Add(attribute, Service<WallSkinService>().GetWallLevel(), times);
            else if (attribute.Sid == wall.m_HealthAttribute.Sid)
                rise.WallHealth += times * attribute.V;
    }

    // --- what that does

    Strength Measure(const Rise& rise) const
    {
        constexpr size_t Places = 4; // for heroes, on a wall; the strongest are there
        auto& system = Service<AttributeSystemService>();
        if (rise.Bonus.Group().IsValid())
            system.RegisterProvider(rise.Bonus);
        const eng::Subscription onlyHere([&] { system.UnRegisterProvider(rise.Bonus); });

        auto& cards = Service<CardService>();
        const auto damageOf = [&](int uid) {
            const UnitInventoryItem* card = cards.GetCard(uid);
            const int levelsAbove = card && cards.GetUnitSettingsID(uid) == rise.Card;
            return card ? GetDamageASecond(Context(), *card, levelsAbove) : 0;
        };
        std::vector<double> heroes;
        for (const int uid : cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Only))
            heroes.push_back(damageOf(uid));
        std::ranges::sort(heroes, std::ranges::greater());
        heroes.resize(std::min(heroes.size(), Places));
        auto& walls = Service<WallSkinService>();
        const WallSkinSettingsId wall = walls.GetEquipped();
        const double health = wall.IsEmpty()
            ? 0
            : walls.GetAttributePower(wall, wall->m_HealthAttribute.Sid, walls.GetWallLevel());
        return {damageOf(cards.GetEquipped()), std::accumulate(heroes.begin(), heroes.end(), 0.),
            health + rise.WallHealth};
    }

    std::string Describe(const Strength& now, const Rise& rise) const
    {
        if (rise.Card.IsEmpty())
            return Describe(now, Measure(rise));
        const UnitInventoryItem& card = *Service<CardService>().GetCard(rise.Card);
        return Describe("ADVICE_DAMAGE", rise.Card->GetItemName(), GetDamageASecond(Context(), card),
            GetDamageASecond(Context(), card, 1));
    }
    /// The first of the three that changes.
    std::string Describe(const Strength& now, const Strength& then) const
    {
        auto& cards = Service<CardService>();
        constexpr double Least = 0.001; // a share that one could see
        if (Gain(now.Weapon, then.Weapon) > Least)
            return Describe("ADVICE_DAMAGE", cards.GetUnitSettingsID(cards.GetEquipped())->GetItemName(),
                now.Weapon, then.Weapon);
        if (Gain(now.Heroes, then.Heroes) > Least)
            return Describe("ADVICE_DAMAGE", eng::translate("ADVICE_HEROES"), now.Heroes, then.Heroes);
        if (Gain(now.Wall, then.Wall) > Least)
            return Describe("ADVICE_HEALTH", eng::translate("ADVICE_WALL"), now.Wall, then.Wall);
        return "";
    }
    static std::string Describe(const char* term, const std::string& who, double now, double then)
    {
        constexpr double Small = 100; // where a tenth counts
        const std::string pattern = then < Small ? "{0:0.#}" : "{0:N0}";
        return eng::format(eng::translate(term), who, eng::formatForPlayer(pattern, now),
            eng::formatForPlayer(pattern, then));
    }
};

const RegisterService<UpgradeAdvisor> Registered;

} // namespace
} // namespace Corvane
