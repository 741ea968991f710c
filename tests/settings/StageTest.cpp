/*
 * Checks how settings for stages, waves and castles turn into numbers and lists: kills shared
 * among bonus rolls, the enemies a stage brings, the stage that follows another, and power that
 * grows along the way. Tests with linked settings use the StageTest fixture, which keeps an engine
 * and the default settings alive around them. They register settings through SettingsManager::Add
 * and link them by id, so a setting can still be filled in after another one refers to it. Pure
 * calculations need no fixture and mostly run through tables of cases, whose Why text is printed
 * when a case fails.
 */
#include "DefaultSettings.h"
#include "Reports.h"
#include "engine/app/Engine.h"

#include "abilities/attributes/BonusAttributeSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/campaign/StoryActSetting.h"
#include "framework/Context.h"
#include "settings/CheckedClass.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

struct StageTest : testing::Test {
    // Members are built in this order and destroyed in reverse, so the engine exists for as long
    // as the settings do.
    eng::Engine engine{{}};
    DefaultSettings settings;

    static EnemySetting& Enemy(std::string_view name) { return SettingsManager::Add<EnemySetting>(name); }
    // Takes pointers because a pair in an initializer list cannot be filled from plain references
    // to settings without copying them; the entry then keeps the enemy as its Type.
    static EnemyWaveBlock Block(std::initializer_list<std::pair<const EnemySetting*, int>> enemies)
    {
        EnemyWaveBlock block;
        for (const auto& [enemy, count] : enemies) {
            EnemyWaveBlockEnemyEntry& entry = block.Enemies.emplace_back();
            entry.Type = *enemy;
            entry.ECount = count;
        }
        return block;
    }
    static EnemyWaveSetup Wave(const EnemyWaveBlock& root, std::vector<EnemyWaveBlock> parallels = {})
    {
        EnemyWaveSetup wave;
        EnemyWaveBlockParallel& first = wave.Blocks.emplace_back();
        // Assigns only the base part, so a plain block can become the first block of a wave;
        // Parallels belongs to the derived type and is filled separately.
        static_cast<EnemyWaveBlock&>(first) = root;
        first.Parallels = std::move(parallels);
        return wave;
    }
};

std::vector<int> Counts(const std::vector<RollRules>& rules)
{
    std::vector<int> counts;
    for (const RollRules& rule : rules)
        counts.push_back(rule.CurrencyCount);
    return counts;
}

TEST(RollRules, SharesKillsAmongTheChoices)
{
    const Reports reports;
    struct Case {
        const char* Why;
        RollRulesType Type;
        std::vector<int> Presets, Waves, Kills;
    };
    // In the first case 100 enemies come in two waves. The preset -5 takes exactly 5, and 85 are
    // shared by the weights 1, 2 and 1: 85 / 4 = 21.25 gives 21, and 85 * 2 / 4 = 42.5 gives 42.
    // The other 10 go to no choice. With 4 enemies nothing is left to share, and the weighted
    // choices get 0 instead of a negative count.
    const Case cases[] = {
        {"plain counts come first, 42.5 goes to the even number", RollRulesType::Weights, {-5, 1, 2, 1},
            {60, 40}, {5, 21, 42, 21}},
        {"fewer enemies than stay unused", RollRulesType::Weights, {-3, 2, 2}, {4}, {3, 0, 0}},
        {"only plain counts", RollRulesType::Weights, {-3, -4}, {50}, {3, 4}},
        {"each wave", RollRulesType::PerWave, {9}, {12, 7}, {12, 7}},
        {"as they stand", RollRulesType::PresetCounts, {9, 4}, {100}, {9, 4}},
    };
    for (const Case& c : cases) {
        RollRulesSetting setting;
        setting.Type = c.Type;
        setting.m_Presets = c.Presets;
        EXPECT_EQ(Counts(setting.GetBonusAbilityRollRules(c.Waves)), c.Kills) << c.Why;
    }
    // Only the case with 4 enemies ends in counts of 0, so the report must come from there.
    EXPECT_TRUE(reports.tell("Roll 2 rule is 0!!!"));
}

TEST(RollRules, TakesWhatEachChoiceOffersFromItsPreset)
{
    RollRulesSetting setting;
    // The preset and the single wave below are both 7, so the two types must agree on the count,
    // and the 99 of the offer must not show through.
    setting.m_Presets = {7};
    RollRules offer;
    offer.CurrencyCount = 99;
    offer.ShopProductAvailable = offer.ReRollAvailable = false;
    offer.ForceExclusive = true;
    setting.RulesPreset = {offer, offer}; // one more than there are choices
    for (const RollRulesType type : {RollRulesType::PerWave, RollRulesType::PresetCounts}) {
        setting.Type = type;
        const std::vector<RollRules> rules = setting.GetBonusAbilityRollRules({7});
        ASSERT_EQ(rules.size(), 1u);
        EXPECT_EQ(rules[0].CurrencyCount, 7);
        EXPECT_FALSE(rules[0].ReRollAvailable);
        EXPECT_TRUE(rules[0].ForceExclusive);
        // PerWave keeps the shop product available although the offer denies it; PresetCounts
        // follows the offer.
        EXPECT_EQ(rules[0].ShopProductAvailable, type == RollRulesType::PerWave);
    }
}

TEST(StageAttribute, GrowsFromStageToStage)
{
    StageAttribute attribute;
    EXPECT_EQ(attribute.Calculate(0), 2.5); // 2.5406
    EXPECT_EQ(attribute.Calculate(49), 7.1); // 65/500 * (65 + 54225)/12 = 588.14
    attribute.FinalMultiplier = 2;
    attribute.MultiplierAfterAdditionalPower = 3;
    // The rounded value goes into the sum: (2.5 * 2 + 0.25) * 3 = 15.75, whereas the unrounded
    // 2.5406 would give about 15.99.
    EXPECT_EQ(attribute.Calculate(0, 0.25), 15.75);
}

TEST_F(StageTest, CountsEnemiesWithThoseThatTheyBring)
{
    EnemySetting &egg = Enemy("egg"), &chick = Enemy("chick"), &feather = Enemy("feather"),
                 &boss = Enemy("boss");
    egg.DiedEvent.EnemyToSpawn = chick;
    egg.DiedEvent.EnemyCount = 2;
    egg.SpawningOtherEnemiesEvent.EnemyToSpawn = boss;
    egg.SpawningOtherEnemiesEvent.EnemyCount = 9;
    egg.SpawningOtherEnemiesEvent.EnemyCountForRoll = 1;
    chick.DiedEvent.EnemyToSpawn = feather;
    chick.HideInUI = true;
    boss.Class = EnemyClass::Boss;
    // Each egg counts as 4: itself, 2 chicks from its death and 1 boss, since EnemyCountForRoll
    // replaces the 9. The feather that a chick names without setting a count adds nothing. So 3 *
    // 4 = 12.
    EXPECT_EQ(Block({{&egg, 3}}).GetAllEnemyCount(), 12);

    auto& spawn = SettingsManager::Add<SpawnSetting>("spawn");
    // Parallel blocks count like the root: 3 eggs make 12, 2 feathers 2 and the last egg 4, which
    // is 18.
    spawn.Waves = {Wave(Block({{&egg, 3}}), {Block({{&feather, 2}, {&egg, 1}})})};
    EXPECT_EQ(spawn.Waves[0].GetAllEnemyCount(), 18);
    EXPECT_FALSE(spawn.DoesContainBoss()) << "only enemies of the waves themselves count";

    auto& stage = SettingsManager::Add<StageSetting>("stage");
    stage.SpawnPreset = spawn;
    auto& throwing = SettingsManager::Add<ProjectileAttackActionSetting>("throws enemies");
    throwing.SpawnEnemy = Enemy("thrown");
    feather.Attack2ActionId = throwing;
    const EnemySettingId thrown = throwing.SpawnEnemy;
    // The order is part of the result: enemies of the waves come first, then those that they
    // bring, and each is listed once although egg stands in two blocks. The thrown enemy is found
    // through the second attack of feather.
    EXPECT_EQ(stage.GetUniqueEnemies(), (std::vector<EnemySettingId>{egg, feather, chick, boss, thrown}));
    EXPECT_EQ(stage.GetUniqueEnemiesForUI(), (std::vector<EnemySettingId>{egg, feather, boss, thrown}));

    // The root block is empty, so the boss can be found only by looking into the parallels too.
    // The stage sees the new wave because it refers to the same spawn setting.
    spawn.Waves.push_back(Wave(Block({}), {Block({{&boss, 1}})}));
    EXPECT_TRUE(stage.IsBossStage());
}

TEST_F(StageTest, TellsTheStrengthOfItsEnemies)
{
    auto& health = SettingsManager::Add<BonusMultiplyAttributeSetting>("health");
    ItemAttribute grown;
    grown.Sid = health;
    grown.V = 2.5;
    // The empty attribute in front must be passed over, and 2.5 is a share of one, hence 250%.
    // Without a matching attribute the text is 0% with no sign.
    EXPECT_EQ(StageSetting::GetAttributePowerText({ItemAttribute(), grown}, health), "+250%");
    EXPECT_EQ(StageSetting::GetAttributePowerText({ItemAttribute()}, health), "0%");
}

TEST_F(StageTest, UsesOtherRollRulesWhileTheConditionHolds)
{
    auto& stage = SettingsManager::Add<StageSetting>("stage");
    stage.SpawnPreset = SettingsManager::Add<SpawnSetting>("spawn");
    // Negative presets are plain counts, so the results 1 and 2 tell which setup was used without
    // any enemies in the spawn.
    stage.RollBonusSetup.m_Presets = {-1};
    stage.ConditionalRollBonusSetup.m_Presets = {-2};
    DependencyLocator services;
    Context context;
    context.SetServices(&services);
    // A stage without a condition uses the usual setup, just as one whose condition is false.
    EXPECT_EQ(Counts(stage.GetBonusAbilityRollRules(context)), std::vector{1});
    stage.m_Condition = std::make_shared<FalseCondition>();
    EXPECT_EQ(Counts(stage.GetBonusAbilityRollRules(context)), std::vector{1});
    stage.m_Condition = std::make_shared<TrueCondition>();
    EXPECT_EQ(Counts(stage.GetBonusAbilityRollRules(context)), std::vector{2});
}

TEST_F(StageTest, CastlesLeadFromStageToStage)
{
    auto& castle = SettingsManager::Add<CastleSetting>("castle");
    // An empty castle has no stage to give, even when it may start again, so callers must expect
    // null.
    EXPECT_EQ(castle.GetNextStage({}, CastleSetting::AtEnd::StartAgain), nullptr);
    for (const char* name : {"0", "1", "2", "3", "4"})
        castle.Stages.emplace_back(SettingsManager::Add<StageSetting>(name));
    const StageSettingId stranger = SettingsManager::Add<StageSetting>("elsewhere");
    using enum CastleSetting::AtEnd;
    const auto name = [](const StageSettingId* stage) { return (*stage)->GetName(); };
    EXPECT_EQ(name(castle.GetNextStage(castle.Stages[1], StayAtLast)), "2");
    EXPECT_EQ(name(castle.GetNextStage(castle.Stages[4], StayAtLast)), "4");
    EXPECT_EQ(name(castle.GetNextStage(castle.Stages[4], StartAgain)), "0");
    // A stage from outside the castle counts as no progress and leads to the first one.
    EXPECT_EQ(name(castle.GetNextStage(stranger, StayAtLast)), "0");
    // Indexes start at 0 and wrap by the number of stages: 7 % 5 = 2. StayAtLast stops at index 4
    // instead.
    EXPECT_EQ(name(castle.GetStage(7, StartAgain)), "2");
    EXPECT_EQ(name(castle.GetStage(7, StayAtLast)), "4");
}

TEST_F(StageTest, TheCampaignHasEachStageOnce)
{
    const StageSettingId gate = SettingsManager::Add<StageSetting>("gate"),
                         ford = SettingsManager::Add<StageSetting>("ford");
    const auto count = [](const StoryActSetting& act) {
        // Counts only mistakes about repeated stages, since such bare acts may have others as
        // well.
        return std::ranges::count_if(MistakesOf(act),
            [](const std::string& mistake) { return mistake.find("has already") != mistake.npos; });
    };
    auto& acts = SettingsManager::Add<StoryActSettingCollection>("acts");
    auto& first = SettingsManager::Add<StoryActSetting>("first", acts);
    auto& second = SettingsManager::Add<StoryActSetting>("second", acts);
    auto& hard = SettingsManager::Add<StoryActSettingCollection>("hard acts");
    hard.Difficulty = StageDifficulty::Epic;
    auto& hardFirst = SettingsManager::Add<StoryActSetting>("hard first", hard);
    first.Stages = hardFirst.Stages = {gate, ford};
    second.Stages = {ford};
    EXPECT_EQ(count(first), 0);
    // The later act gets the blame for ford, not the first. The hard acts may use both stages
    // again because their collection has another difficulty.
    EXPECT_EQ(count(second), 1);
    EXPECT_EQ(count(hardFirst), 0);
}

TEST(CastleSetting, SpreadsThePowerOfAnEmpireOverItsStages)
{
    const CastleSetting castle;
    struct Case {
        const char* Why;
        int First, Last, Count, Player;
        float Rarity;
        std::vector<int> Powers;
    };
    // The powers run evenly from First to Last, here with 150 in the middle. A stronger player
    // scales them all: 1 + (300 / 100 - 1) * 0.5 = 2 turns 100, 150, 200 into 200, 300, 400. A
    // weaker one, 1 against 101, lowers nothing. A single stage has no step to divide by and takes
    // First.
    const Case cases[] = {
        {"an equal player changes nothing", 100, 200, 3, 100, 7, {100, 150, 200}},
        {"a stronger one raises all", 100, 200, 3, 300, 0.5f, {200, 300, 400}},
        {"the last is cut, halves go to the even number", 101, 104, 3, 1, 1, {101, 102, 104}}, // 102.5
        {"one stage", 100, 200, 1, 100, 1, {100}},
        {"none", 100, 200, 0, 100, 1, {}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(
            castle.CalculateEmpireEventStagesPower(c.First, c.Last, c.Count, c.Player, c.Rarity), c.Powers)
            << c.Why;
}

} // namespace
} // namespace Corvane
