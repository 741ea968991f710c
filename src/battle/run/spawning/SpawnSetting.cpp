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
    for (size_t i = 0; i < spawn.Waves.size(); ++i)
        if (spawn.Waves[i].GetAllEnemyCount() == 0)
            mistakes.push_back("brings nobody with wave " + std::to_string(i + 1));
    return mistakes;
});

const CheckedClass<EnemyWaveBlock> CheckedBlock([](const EnemyWaveBlock& block) {
    int enemies = 0;
    for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies)
        enemies += entry.ECount;
    const int room = RoomIn(block);
    return room >= enemies
        ? Mistakes()
        : Mistakes{"sends only " + std::to_string(room) + " of its " + std::to_string(enemies)
              + " Enemies: look at "
              + (block.IsArea ? "AreaTotalCount, AreaCountAtOnce and AreaCoords" : "AreaMatrix")};
});

} // namespace

int EnemyWaveBlock::GetAllEnemyCount() const
{
    int count = 0;
    for (const EnemyWaveBlockEnemyEntry& entry : Enemies) {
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
        found |= enemy && enemy->Class == EnemyClass::Boss;
    });
    return found;
}

} // namespace Corvane
