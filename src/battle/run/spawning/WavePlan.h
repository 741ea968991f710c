#pragma once

#include "battle/run/spawning/SpawnGrid.h"
#include "battle/run/spawning/SpawnSetting.h"
#include "engine/data/Random.h"

namespace Corvane {

/// One enemy of a wave. Bosses are announced first, and places may be marked while enemies come out there.
struct EnemySpawn {
    enum class Step { Announce, Spawn, ShowSpawnPoint, HideSpawnPoint };
    float Time; // seconds after the wave's begin
    EnemySettingId Enemy; // empty for marks
    eng::Vec3 Position;
    Step What = Step::Spawn;
};

/// For so many enemies of the block; others don't come.
int RoomIn(const EnemyWaveBlock& block);

enum class BossWarning { Given, None }; // whether bosses are announced, and come later for that
void AddTo(std::vector<EnemySpawn>& spawns, EnemySpawn spawn, BossWarning warning);

/// A wave laid out in time and place, before the battle: while it runs, enemies only have to be sent.
struct WavePlan {
    std::vector<EnemySpawn> Spawns; // in the order of their times
    float Duration = 0; // seconds; the next wave may not begin before, though some of this one may come later
};

enum class SpawnPoints { Unmarked, Marked }; // whether the stage has marks
WavePlan PlanWave(const SpawnSetting& preset, const EnemyWaveSetup& wave, const SpawnGrid& grid,
    eng::Generator& random, SpawnPoints spawnPoints = SpawnPoints::Unmarked,
    BossWarning warning = BossWarning::Given);

} // namespace Corvane
