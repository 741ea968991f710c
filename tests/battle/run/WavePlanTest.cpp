/*
 * Checks the plan that PlanWave makes of a wave, that is, who appears when and where, without
 * playing a battle. Small helpers build the blocks, all on top of Block, and TimesOf turns a plan
 * into a short text to compare. The first test looks at times and durations, the second at places.
 * The generators have a fixed seed, so a plan comes out the same on each run.
 */
#include "battle/run/spawning/WavePlan.h"

#include "TestGame.h"
#include "battle/agents/enemies/BaseEnemySetting.h"

#include <set>

namespace Corvane {
namespace {

EnemyWaveBlockParallel Block(const BaseEnemySetting& enemy, int count)
{
    EnemyWaveBlockParallel block;
    block.Enemies.emplace_back().Type = enemy;
    block.Enemies.back().ECount = count;
    return block;
}

// size is the number of rows and the places in a row: {3, 4} sends twelve enemies as three rows of
// four.
EnemyWaveBlockParallel Matrix(const BaseEnemySetting& enemy, int count, eng::Int2 size)
{
    EnemyWaveBlockParallel block = Block(enemy, count);
    block.AreaMatrix = size;
    return block;
}

EnemyWaveBlockParallel Positional(const BaseEnemySetting& enemy, int count, float seconds)
{
    EnemyWaveBlockParallel block = Block(enemy, count);
    block.IsPositional = true;
    block.PositionalTimeCooldown = seconds;
    return block;
}

// count is how many enemies the block has, total how many the area asks for. The smaller one
// decides: 2 enemies for a total of 7 make two spawns.
EnemyWaveBlockParallel Area(const BaseEnemySetting& enemy, int count, int total, int atOnce)
{
    EnemyWaveBlockParallel block = Block(enemy, count);
    block.IsArea = true;
    block.AreaCoords = {0, 0, 4, 4};
    block.AreaTotalCount = total;
    block.AreaCountAtOnce = atOnce;
    block.AreaDelayAtOnce = 0.25f;
    return block;
}

/// "0x3 2 2.25": three at once, and two more.
std::string TimesOf(const WavePlan& plan)
{
    // The map sorts by time, so the order of plan.Spawns doesn't matter. Spawns are counted
    // together only if their times are exactly equal.
    std::map<float, int> counts;
    for (const EnemySpawn& spawn : plan.Spawns)
        ++counts[spawn.Time];
    std::ostringstream text;
    for (const auto& [time, count] : counts)
        text << (text.str().empty() ? "" : " ") << time << (count > 1 ? "x" + std::to_string(count) : "");
    return text.str();
}

TEST(WavePlan, SendsBlocksInTheirOrder)
{
    const TestGame game;
    const auto& grunt = SettingsManager::Add<EnemySetting>("Grunt");
    auto& boss = SettingsManager::Add<EnemySetting>("Boss");
    boss.Class = EnemyClass::Boss;
    boss.SpawnDelay = 3;

    const auto after = [](EnemyWaveBlockParallel block, float seconds) {
        block.ShowNextBlockIn = seconds;
        return block;
    };
    const auto beside = [](EnemyWaveBlockParallel block, const EnemyWaveBlock& parallel) {
        block.Parallels.push_back(parallel);
        return block;
    };
    struct Case {
        const char* Why;
        std::vector<EnemyWaveBlockParallel> Blocks;
        const char* Times;
        float Duration;
    };
    // No case sets the 2 seconds between rows and between bursts; they are defaults. Seven in
    // bursts of three are 3 + 3 + 1, starting at 0, 2 and 4. The waiting block starts at 2 + 4 =
    // 6, after the last row and the pause. Duration reaches to the last row, while positional and
    // area blocks leave it at 0 here. One boss makes two spawns, the second after its SpawnDelay
    // of 3.
    const Case cases[] = {
        {"rows come one after the other", {Matrix(grunt, 12, {3, 4})}, "0x4 2x4 4x4", 4},
        {"what has no room stays away", {Matrix(grunt, 5, {1, 4})}, "0x4", 0},
        {"rows of parallel blocks come together",
            {beside(Matrix(grunt, 2, {2, 1}), Matrix(grunt, 6, {3, 2}))}, "0x3 2x3 4x2", 4},
        {"one place, one after the other", {Positional(grunt, 3, 1.5f)}, "0 1.5 3", 0},
        {"bursts of three", {Area(grunt, 10, 7, 3)}, "0 0.25 0.5 2 2.25 2.5 4", 0},
        {"no more than there are", {Area(grunt, 2, 7, 3)}, "0 0.25", 0},
        {"the next block waits", {after(Matrix(grunt, 2, {2, 1}), 4), Matrix(grunt, 1, {1, 1})}, "0 2 6", 6},
        {"a boss is announced", {Positional(boss, 1, 2)}, "0 3", 0},
        {"nobody", {}, "", 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EnemyWaveSetup wave;
        wave.Blocks = c.Blocks;
        // Made anew for each case, so that none depends on how many numbers another one drew.
        eng::Generator random(1);
        const WavePlan plan = PlanWave(SpawnSetting(), wave, SpawnGrid(), random);
        EXPECT_EQ(TimesOf(plan), c.Times);
        EXPECT_FLOAT_EQ(plan.Duration, c.Duration);
    }
}

TEST(WavePlan, GivesEachEnemyAPlaceOfItsOwn)
{
    const TestGame game;
    const auto& grunt = SettingsManager::Add<EnemySetting>("Grunt");
    SpawnGrid grid;
    grid.Origin = {0, 0, 50};
    grid.CellSize = {2, 2};
    EnemyWaveSetup wave;
    EnemyWaveBlockParallel rows = Matrix(grunt, 8, {2, 4});
    rows.GlobalGridCell = {-2, -1};
    rows.OffsetLine = true;
    wave.Blocks = {rows, Area(grunt, 25, 25, 25)};
    eng::Generator random(1);
    const WavePlan plan = PlanWave(SpawnSetting(), wave, grid, random);

    // Sets drop duplicates: two enemies in one place would make all smaller than 33.
    std::set<std::pair<float, float>> first, all;
    for (const EnemySpawn& spawn : plan.Spawns) {
        all.emplace(spawn.Position.x, spawn.Position.z);
        if (spawn.Time == 0)
            first.emplace(spawn.Position.x, spawn.Position.z);
    }
    // Cell -2 with a width of 2 begins at x = -4, and cell -1 lies at z = 50 - 2 = 48. A shift of
    // -0.54, the same for the whole row, and steps of 2 give the four places. The floats are
    // compared exactly.
    const std::set<std::pair<float, float>> firstRow{
        {-4.54f, 48.f}, {-2.54f, 48.f}, {-0.54f, 48.f}, {1.46f, 48.f}};
    EXPECT_EQ(first, firstRow);
    EXPECT_EQ(all.size(), 8 + 25u);
}

} // namespace
} // namespace Corvane
