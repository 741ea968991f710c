#include "DefaultSettings.h"
#include "abilities/attributes/AttackAttributeSetting.h"
#include "abilities/attributes/AttributeCommonSetting.h"
#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "engine/app/Engine.h"
#include "engine/data/Random.h"
#include "framework/Context.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

template <class T> T& Add(const char* name)
{
    return SettingsManager::Add<T>(name);
}

/// Two combatants with health and a shield before it, and one attack.
struct AttributeTest : testing::Test {
    eng::Engine engine{{}};
    DefaultSettings settings;

    SetupAttributeSettings& maxHealth = Add<SetupAttributeSettings>("max health");
    SetupAttributeSettings& maxShield = Add<SetupAttributeSettings>("max shield");
    SetupAttributeSettings& criticalChance = Add<SetupAttributeSettings>("critical chance");
    SetupAttributeSettings& criticalFactor = Add<SetupAttributeSettings>("critical factor");
    BonusMultiplyAttributeSetting& rage = Add<BonusMultiplyAttributeSetting>("rage");
    BonusMultiplyAttributeSetting& anger = Add<BonusMultiplyAttributeSetting>("anger");
    DefenseEffectAttributeSetting& armour = Add<DefenseEffectAttributeSetting>("armour");
    AttackAttributeSetting& hit = Add<AttackAttributeSetting>("hit");
    GiveAttributeSettings& heal = Add<GiveAttributeSettings>("heal");

    const ResourceGroupId health{eng::Guid::random()}, shield{eng::Guid::random()};
    const AttributeGroupId castle{eng::Guid::random()};
    const AttributeGroupList groups{castle};
    AttributeAgentSetting setting;
    Context context;
    AttributeSystemService service;

    void SetUp() override
    {
        hit.TargetResource = heal.TargetResource = health;
        hit.Effects = {rage, anger};
        hit.Defense = {armour};
        hit.CriticalChance = criticalChance;
        hit.CriticalMultiplier = criticalFactor;
        setting.Resources = {Make(health, maxHealth), Make(shield, maxShield)};
        const_cast<AttributeCommonSetting*>(SettingsManager::Get<AttributeCommonSetting>())->HealthResourceId
            = health;
        context.SetSettings(&SettingsManager::Locator());
        service.OnStart(context);
    }
    static ResourceSetup Make(const ResourceGroupId& resource, const AttributeSettings& maximum)
    {
        ResourceSetup setup;
        setup.Rgi = resource;
        setup.Attr = maximum;
        return setup;
    }
    static ItemAttribute Of(const AttributeSettings& attribute, double value)
    {
        ItemAttribute item;
        item.Sid = attribute;
        item.V = value;
        return item;
    }
    void Start(AttributeAgent& agent, const ItemAttributes& attributes, int level = 1)
    {
        setting.Attributes = attributes;
        agent.Initialize({setting, groups, service, nullptr, level});
    }
    /// The change of the health that this attack would make, without limits.
    double Attack(
        AttributeAgent& attacker, AttributeAgent& target, const ItemAttributes& attack, float multiplier = 1)
    {
        AttackItem item;
        item.Initialize(attack, {}, nullptr, attacker.GetUserLevel());
        AttributeAttackInfo& info = service.CreateAttackInfo(attacker, item, groups, multiplier);
        service.ApplyDamage(info, target);
        const auto& damages = info.EnemyDamages.empty() ? info.SelfDamages : info.EnemyDamages;
        const double damage = damages.empty() ? 0 : damages.front().FinalDamage;
        service.ReturnAttackInfo(info);
        return damage;
    }
};

TEST_F(AttributeTest, ComputesDamageFromBonusesDefenceAndCriticals)
{
    AttributeAgent attacker, target;
    const ItemAttribute life = Of(maxHealth, 1000);
    struct Case {
        const char* Why;
        ItemAttributes Attacker, Target;
        double Damage;
    };
    const Case cases[] = {
        {"plain", {}, {}, -100},
        {"bonuses add up on one base", {Of(rage, 0.1), Of(anger, 0.2)}, {}, -130},
        {"armour takes its share", {}, {Of(armour, 0.25)}, -75},
        {"a weakness adds to it", {}, {Of(armour, -0.1)}, -110},
        {"more armour than damage never heals", {}, {Of(armour, 1.5)}, 0},
        {"a sure critical hit", {Of(criticalChance, 1), Of(criticalFactor, 2)}, {}, -200},
        {"a factor of 1 is no critical hit", {Of(criticalChance, 1), Of(criticalFactor, 1)}, {}, -100},
    };
    for (const Case& c : cases) {
        ItemAttributes own = c.Attacker, others = c.Target;
        own.push_back(life);
        others.push_back(life);
        Start(attacker, own);
        Start(target, others);
        EXPECT_DOUBLE_EQ(Attack(attacker, target, {Of(hit, 100)}), c.Damage) << c.Why;
        EXPECT_EQ(target.GetResourceValue(health), 1000 + static_cast<int>(c.Damage)) << c.Why;
    }
}

TEST_F(AttributeTest, SpreadsDamageAroundItsLevelledBase)
{
    hit.DamagePerLevel = 2;
    hit.DamageDispersion = 0.1f;
    AttributeAgent attacker, target;
    double least = 0, most = -1000;
    for (int i = 0; i < 500; ++i) {
        Start(attacker, {Of(maxHealth, 10)}, 10);
        Start(target, {Of(maxHealth, 1000)});
        const double damage = Attack(attacker, target, {Of(hit, 100)});
        least = std::min(least, damage);
        most = std::max(most, damage);
    }
    EXPECT_NEAR(least, -132, 0.5);
    EXPECT_NEAR(most, -108, 0.5);
    EXPECT_EQ(hit.FormatData(100, 10, {}), "108-132");
}

TEST_F(AttributeTest, ShieldsTakeHitsFirstAndHealsStopAtTheMaximum)
{
    AttributeAgent attacker, target;
    ResourceTargetingOverride order;
    order.Resource = health;
    order.OverrideOrder = {shield, health};
    setting.Overrides = {order};
    Start(attacker, {Of(maxHealth, 500)});
    Start(target, {Of(maxHealth, 100), Of(maxShield, 50)});
    Attack(attacker, target, {Of(hit, 80)}); // what the shield can't take is lost
    EXPECT_EQ(target.GetResourceValue(shield), 0);
    EXPECT_EQ(target.GetResourceValue(health), 100);
    Attack(attacker, target, {Of(hit, 60.5)}); // halves go to the even number
    EXPECT_EQ(target.GetResourceValue(health), 40);

    setting.Overrides.clear();
    attacker.SetResourceValue(health, 450);
    EXPECT_DOUBLE_EQ(Attack(attacker, target, {Of(heal, 0.2)}), 100); // of its own maximum, on itself
    EXPECT_EQ(attacker.GetResourceValue(health), 500);
}

TEST_F(AttributeTest, SomeHitsKillAtOnce)
{
    ResourceKillAttr fatal;
    fatal.Resource = health;
    fatal.KillAttrID = criticalFactor; // the chance
    setting.ResourceKillAttrs = {fatal};
    AttributeAgent attacker, target;
    for (const double chance : {0., 1.}) {
        Start(attacker, {Of(maxHealth, 500), Of(criticalFactor, chance)});
        Start(target, {Of(maxHealth, 1000)});
        Attack(attacker, target, {Of(hit, 10)});
        EXPECT_EQ(target.GetResourceValue(health), chance > 0 ? 0 : 990);
    }
}

TEST_F(AttributeTest, GroupsAddToPowersAndTheirOwnCompound)
{
    maxHealth.m_Effects = {rage};
    AttributeProvider first, second;
    const AttributeGroupId other{eng::Guid::random()};
    BasicAttributeProviderSetting provided;
    provided.AttributeGroupId = castle;
    provided.Attributes = {Of(maxHealth, 100), Of(rage, 0.1)};
    first.Initialize(provided, 1);
    provided.AttributeGroupId = other;
    provided.Attributes = {Of(rage, 0.1)};
    second.Initialize(provided, 1);
    service.RegisterProvider(first);
    service.RegisterProvider(second);

    const AttributeGroupList both{castle, other};
    EXPECT_DOUBLE_EQ(service.GetGroupsAttributePower(maxHealth, both), 121);
    EXPECT_DOUBLE_EQ(service.GetAttributePower(maxHealth, 100, AttributeSet(), both), 120);
    service.UnRegisterProvider(second);
    EXPECT_DOUBLE_EQ(service.GetGroupsAttributePower(maxHealth, both), 110);
    rage.m_StackingType = AttributeCalculationType::Multiply;
    first.AddPower(rage, -0.7);
    second.AddPower(rage, -0.7);
    service.RegisterProvider(second);
    EXPECT_DOUBLE_EQ(service.GetAttributePower(maxHealth, 100, AttributeSet(), both), 16)
        << "twice -60% leaves something";
    first.AddPower(rage, 1.1);
    EXPECT_DOUBLE_EQ(service.GetAttributePower(maxHealth, 100, AttributeSet(), both), 60)
        << "-60% of all that the others have raised";
}

TEST_F(AttributeTest, WritesValuesAsPlayersReadThem)
{
    maxShield.m_SP = true;
    EXPECT_EQ(maxShield.FormatData(-0.25, 1, {}), "-25%");
    EXPECT_EQ(rage.FormatData(0.1, 1, {}), "+10%");
    EXPECT_EQ(heal.FormatData(0.5, 1, {}), "+50%");
    EXPECT_EQ(maxHealth.FormatData(12.34, 1, {}), "+12.3");
    EXPECT_EQ(maxHealth.FormatData(1234.4, 1, {}), "+1234"); // no fraction from 1000 on
    EXPECT_EQ(maxHealth.FormatData(0, 1, {}), "0");
    rage.m_OfPause = true;
    EXPECT_EQ(rage.FormatData(-0.2, 1, {}), "+25%") << "four attacks take the time of five";
    EXPECT_EQ(rage.FormatData(-0.02, 1, {}), "+2%");
    EXPECT_EQ(rage.FormatData(0.6, 1, {}), "-38%");
}

} // namespace
} // namespace Corvane
