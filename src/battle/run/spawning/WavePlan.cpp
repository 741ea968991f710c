/*
 * Turns the preset of one wave into a list of timed steps: show or hide a spawn point, announce a
 * boss, send an enemy. PlanWave hands the groups to a Planner one after another; each group starts
 * when the rows of the one before have come and a pause has passed. Positional and area blocks set
 * their times directly, while matrix blocks first gather in rows that the whole group shares.
 * Times count from the beginning of the wave, and the list is sorted at the end because blocks of
 * a group overlap.
 */
#include "battle/run/spawning/WavePlan.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "engine/base/Log.h"

#include <map>

namespace Corvane {

namespace {

class Planner {
public:
    Planner(const SpawnGrid& grid, eng::Generator& random, SpawnPoints spawnPoints, BossWarning warning)
        : m_Grid(grid)
        , m_Random(random)
        , m_SpawnPoints(spawnPoints)
        , m_BossWarning(warning)
    {
    }

    /// Answers when its last row has come.
    float AddGroup(const EnemyWaveBlockParallel& group, float start, float secondsBetweenRows);
    std::vector<EnemySpawn> TakeSpawns();

private:
    using Rows = std::map<int, std::vector<EnemySpawn>>; // what stands in one row comes together

    void AddPositional(const EnemyWaveBlock& block, float start);
    void AddArea(const EnemyWaveBlock& block, float start);
    void AddMatrix(const EnemyWaveBlock& block, Rows& rows);
    void Add(const EnemySpawn& spawn) { AddTo(m_Spawns, spawn, m_BossWarning); }
    static std::vector<EnemySettingId> EnemiesOf(const EnemyWaveBlock& block);

    // Grid and generator are only referred to, so both must outlive the planner.
    const SpawnGrid& m_Grid;
    eng::Generator& m_Random;
    const SpawnPoints m_SpawnPoints;
    const BossWarning m_BossWarning;
    std::vector<EnemySpawn> m_Spawns;
};

std::vector<EnemySettingId> Planner::EnemiesOf(const EnemyWaveBlock& block)
{
    std::vector<EnemySettingId> enemies;
    // A negative count becomes 0 before the cast, which would otherwise turn it into a huge
    // number.
    for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies)
        enemies.insert(enemies.end(), static_cast<size_t>(std::max(entry.ECount, 0)), entry.Type);
    return enemies;
}

void Planner::AddPositional(const EnemyWaveBlock& block, float start)
{
    constexpr float SecondsToShowPoint = 0.6f;
    const eng::Vec3 place = m_Grid.GetCellCentre(block.GlobalGridCell);
    const bool isMarked = block.ShowSpawnPoint && m_SpawnPoints == SpawnPoints::Marked;
    if (isMarked) {
        // Steps that concern only the spawn point bypass Add, since AddTo reads the settings of
        // the enemy and they have none.
        m_Spawns.push_back({start, {}, place, EnemySpawn::Step::ShowSpawnPoint});
        start += SecondsToShowPoint;
    }
    // With a mark, a start of 10 and a cooldown of 2, three enemies come at 10.6, 12.6 and 14.6.
    // The start then stands at 16.6, which is when the mark is hidden.
    for (const EnemySettingId& enemy : EnemiesOf(block)) {
        Add({start, enemy, place});
        start += block.PositionalTimeCooldown;
    }
    if (isMarked && block.HideSpawnPointAfterLastEnemy)
        m_Spawns.push_back({start, {}, place, EnemySpawn::Step::HideSpawnPoint});
}

void Planner::AddArea(const EnemyWaveBlock& block, float start)
{
    std::vector<EnemySettingId> enemies = EnemiesOf(block);
    m_Random.shuffle(enemies);
    std::vector<eng::Int2> cells;
    for (int y = block.AreaCoords.y; y <= block.AreaCoords.w; ++y)
        for (int x = block.AreaCoords.x; x <= block.AreaCoords.z; ++x)
            cells.emplace_back(x, y);
    m_Random.shuffle(cells);
    // RoomIn is 0 when there are no squares or the burst size is below 1, so the loop below never
    // divides by zero.
    const int count = std::min(RoomIn(block), static_cast<int>(enemies.size()));
    // The next burst waits at least for the last enemy of this one: 11 at once, 0.25 seconds
    // apart, take 2.5 seconds, which outweighs a cooldown of 2.
    const float burst
        = std::max(block.AreaCooldown, block.AreaDelayAtOnce * static_cast<float>(block.AreaCountAtOnce - 1));
    for (int i = 0; i < count; ++i) {
        const auto index = static_cast<size_t>(i);
        // In bursts of 4 with 2 seconds from one to the next and 0.25 inside, enemy 5 (from 0)
        // comes at start + 2 + 0.25.
        const float time = start + burst * static_cast<float>(i / block.AreaCountAtOnce)
            + block.AreaDelayAtOnce * static_cast<float>(i % block.AreaCountAtOnce);
        // When there are more enemies than squares, the shuffled squares are used again from the
        // first.
        Add({time, enemies[index], m_Grid.GetCellCentre(cells[index % cells.size()])});
    }
}

void Planner::AddMatrix(const EnemyWaveBlock& block, Rows& rows)
{
    constexpr float LineOffset = 0.54f; // world units
    std::vector<eng::Int2> places; // row, column
    for (int row = 0; row < block.AreaMatrix.x; ++row)
        for (int column = 0; column < block.AreaMatrix.y; ++column)
            places.emplace_back(row, column);
    // Chance decides which places stay empty if the enemies don't fill the matrix. Those beyond
    // its room are dropped.
    m_Random.shuffle(places);
    const std::vector<EnemySettingId> enemies = EnemiesOf(block);
    if (enemies.size() > places.size())
        eng::logError("A block of a wave has room for " + std::to_string(places.size()) + " enemies, not for "
            + std::to_string(enemies.size()));
    for (size_t i = 0; i < std::min(enemies.size(), places.size()); ++i) {
        const int row = places[i].x;
        // The row doesn't change the square: rows enter on the same line of the grid and differ in
        // time. AddGroup replaces the time of 0 set here.
        const eng::Int2 cell(block.GlobalGridCell.x + places[i].y, block.GlobalGridCell.y);
        const float shift = block.OffsetLine && row % 2 == 0 ? LineOffset : 0;
        const eng::Vec3 offset(block.OffsetBlock.x - shift, 0, block.OffsetBlock.y);
        rows[row].push_back({0, enemies[i], m_Grid.GetCellCentre(cell) + offset});
    }
}

float Planner::AddGroup(const EnemyWaveBlockParallel& group, float start, float secondsBetweenRows)
{
    Rows rows;
    group.ForEachBlock([&](const EnemyWaveBlock& block) {
        if (block.IsPositional)
            AddPositional(block, start);
        else if (block.IsArea)
            AddArea(block, start);
        else
            AddMatrix(block, rows);
    });
    // Rows without enemies aren't in the map and cost no time: with 2 seconds between rows,
    // enemies in rows 1 and 4 come at start and start + 2. Positional and area blocks don't
    // lengthen the answer.
    float time = start;
    for (auto& [row, spawns] : rows) {
        if (row != rows.begin()->first)
            time += secondsBetweenRows;
        for (EnemySpawn& spawn : spawns) {
            spawn.Time = time;
            Add(spawn);
        }
    }
    return time;
}

std::vector<EnemySpawn> Planner::TakeSpawns()
{
    std::ranges::sort(m_Spawns, {}, &EnemySpawn::Time);
    // Leaves the planner without its list, so this has to be the last call.
    return std::move(m_Spawns);
}

} // namespace

int RoomIn(const EnemyWaveBlock& block)
{
    if (block.IsPositional)
        return std::numeric_limits<int>::max();
    // Negative sizes count as 0; otherwise -2 by -3 would give room for 6.
    if (!block.IsArea)
        return std::max(block.AreaMatrix.x, 0) * std::max(block.AreaMatrix.y, 0);
    const eng::Int4& cells = block.AreaCoords;
    const bool hasCells = cells.z >= cells.x && cells.w >= cells.y;
    // Enemies may share squares, so the number of squares doesn't limit the total.
    return hasCells && block.AreaCountAtOnce > 0 ? std::max(block.AreaTotalCount, 0) : 0;
}

void AddTo(std::vector<EnemySpawn>& spawns, EnemySpawn spawn, BossWarning warning)
{
    // A boss due at 5 with a SpawnDelay of 3 is announced at 5 and comes at 8. Only its own step
    // moves; the times of the others stay.
    if (spawn.Enemy->Class == EnemyClass::Boss && warning == BossWarning::Given) {
        spawns.push_back({spawn.Time, spawn.Enemy, spawn.Position, EnemySpawn::Step::Announce});
        spawn.Time += spawn.Enemy->SpawnDelay;
    }
    spawns.push_back(spawn);
}

WavePlan PlanWave(const SpawnSetting& preset, const EnemyWaveSetup& wave, const SpawnGrid& grid,
    eng::Generator& random, SpawnPoints spawnPoints, BossWarning warning)
{
    Planner planner(grid, random, spawnPoints, warning);
    WavePlan plan;
    for (const EnemyWaveBlockParallel& group : wave.Blocks) {
        plan.Duration = planner.AddGroup(group, plan.Duration, preset.BlockLineTimer);
        // The pause lies between groups, so the last one adds none: rows that end at 4 and a pause
        // of 2 let the next group start at 6. The comparison is by address, so group must stay a
        // reference.
        if (&group != &wave.Blocks.back())
            plan.Duration += std::max(group.ShowNextBlockIn, 0.f);
    }
    plan.Spawns = planner.TakeSpawns();
    return plan;
}

} // namespace Corvane
