/*
 * Checks the wave presets for mistakes and counts the enemies they bring. Objects of the namespace
 * hold the checks, one for a whole preset and one for a single block; both answer with a list of
 * messages that stays empty when nothing was found. The block check asks RoomIn, which the planner
 * of waves uses too, so both agree on how many enemies fit. Counts add up from a block and its
 * parallels to the wave.
 */
#include "battle/run/spawning/SpawnSetting.h"

#include "battle/agents/enemies/SpecialEnemySettings.h"
#include "battle/run/spawning/WavePlan.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NamedByOthers<SpawnSetting> Named;
const NeededMembers<SpawnSetting> Needed{"Waves"};
const CheckedClass<SpawnSetting> Checked([](const SpawnSetting& spawn) {
    Mistakes mistakes;
    spawn.ForEachEnemy([&mistakes](const EnemyWaveBlockEnemyEntry& entry) {
        if (entry.ECount < 1)
            mistakes.push_back("sends " + std::to_string(entry.ECount) + " " + entry.Type.ToString());
        if (entry.Type.IsValid() && eng::is<OrbChannelerEnemySetting>(entry.Type.GetSettings()))
            mistakes.push_back("sends " + entry.Type.ToString() + " without the orb that brings them");
    });
    // The message counts waves from 1, so Waves[0] is reported as wave 1.
    for (size_t i = 0; i < spawn.Waves.size(); ++i)
        if (spawn.Waves[i].GetAllEnemyCount() == 0)
            mistakes.push_back("brings nobody with wave " + std::to_string(i + 1));
    return mistakes;
});

/// The first and the last column of squares in which its enemies come.
eng::Int2 ColumnsOf(const EnemyWaveBlock& block)
{
    const int first = block.GlobalGridCell.x;
    // A matrix of 5 columns that begins at x -2 ends at -2 + 5 - 1 = 2. A positional block has a
    // single column, so both ends are equal.
    return block.IsPositional ? eng::Int2(first)
        : block.IsArea        ? eng::Int2(block.AreaCoords.x, block.AreaCoords.z)
                              : eng::Int2(first, first + block.AreaMatrix.y - 1);
}

const CheckedClass<EnemyWaveBlock> CheckedBlock([](const EnemyWaveBlock& block) {
    constexpr int Edge = 8; // squares to both sides of the field's middle
    Mistakes mistakes;
    if (const eng::Int2 columns = ColumnsOf(block); columns.x < -Edge || columns.y > Edge)
        mistakes.push_back("sends enemies beside the field: its x runs from " + std::to_string(-Edge) + " to "
            + std::to_string(Edge));
    int enemies = 0;
    for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies)
        enemies += entry.ECount;
    // Positional blocks have unlimited room and can't fail here.
    if (const int room = RoomIn(block); room < enemies)
        mistakes.push_back("sends only " + std::to_string(room) + " of its " + std::to_string(enemies)
            + " Enemies: look at "
            + (block.IsArea ? "AreaTotalCount, AreaCountAtOnce and AreaCoords" : "AreaMatrix"));
    return mistakes;
});

} // namespace

int EnemyWaveBlock::GetAllEnemyCount() const
{
    int count = 0;
    for (const EnemyWaveBlockEnemyEntry& entry : Enemies) {
        // An enemy counts itself and those it brings, one level deep: 3 enemies that each leave 2
        // on their death make 3 * (1 + 2) = 9.
        int each = 1;
        if (const BaseEnemySetting* enemy = entry.Type.GetSettings()) {
            if (!enemy->DiedEvent.EnemyToSpawn.IsEmpty())
                each += enemy->DiedEvent.EnemyCount;
            if (!enemy->SpawningOtherEnemiesEvent.EnemyToSpawn.IsEmpty())
                each += enemy->SpawningOtherEnemiesEvent.EnemyCountForRoll;
        }
        count += entry.ECount * each;
    }
    return count;
}

int EnemyWaveSetup::GetAllEnemyCount() const
{
    int count = 0;
    for (const EnemyWaveBlockParallel& root : Blocks)
        root.ForEachBlock([&count](const EnemyWaveBlock& block) { count += block.GetAllEnemyCount(); });
    return count;
}

bool SpawnSetting::DoesContainBoss() const
{
    bool found = false;
    ForEachEnemy([&found](const EnemyWaveBlockEnemyEntry& entry) {
        const BaseEnemySetting* enemy = entry.Type.IsValid() ? entry.Type.GetSettings() : nullptr;
        // ForEachEnemy can't be stopped early, so a boss once found must survive the entries after
        // it.
        found |= enemy && enemy->Class == EnemyClass::Boss;
    });
    return found;
}

} // namespace Corvane
