#pragma once

#include "battle/BattleIds.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

struct EnemyWaveBlockEnemyEntry {
    DESCRIBED(EnemyWaveBlockEnemyEntry)
    FIELD(EnemySettingId, Type);
    FIELD(int, ECount) = 1; // how many
};

/// Enemies that come together. One after another at a place (positional), in bursts inside an area, or else
/// in rows and columns.
struct EnemyWaveBlock {
    DESCRIBED(EnemyWaveBlock)
    FIELD(bool, IsPositional) = false;
    FIELD(bool, IsArea) = false;
    FIELD(eng::Int4, AreaCoords) { 0 }; // the squares from x, y to z, w
    FIELD(int, AreaTotalCount) = 0; // who come in all
    FIELD(int, AreaCountAtOnce) = 0; // who come in one burst
    FIELD(float, AreaDelayAtOnce) = 0.25f; // seconds between the enemies of a burst
    FIELD(float, AreaCooldown) = 2; // seconds between bursts
    FIELD(eng::Int2, GlobalGridCell) { 0 }; // where the rows begin
    FIELD(bool, ShowSpawnPoint) = false;
    FIELD(bool, HideSpawnPointAfterLastEnemy) = false;
    FIELD(eng::Int2, AreaMatrix) { 0 }; // rows, which come one after the other, and columns
    FIELD(eng::Vec2, OffsetBlock) { 0 };
    FIELD(bool, OffsetLine) = false; // every other row is shifted
    FIELD(std::vector<EnemyWaveBlockEnemyEntry>, Enemies); // who comes
    FIELD(float, PositionalTimeCooldown) = 2; // seconds between enemies
    FIELD(float, ShowNextBlockIn) = 2; // seconds before the next block

    /// With those that its enemies bring: on their death, and while they live.
    int GetAllEnemyCount() const;
};

struct EnemyWaveBlockParallel : EnemyWaveBlock {
    DESCRIBED(EnemyWaveBlockParallel, EnemyWaveBlock)
    FIELD(std::vector<EnemyWaveBlock>, Parallels); // run at the same time

    template <class Call> void ForEachBlock(Call&& call) const // this one first
    {
        call(static_cast<const EnemyWaveBlock&>(*this));
        for (const EnemyWaveBlock& parallel : Parallels)
            call(parallel);
    }
};

struct EnemyWaveSetup {
    DESCRIBED(EnemyWaveSetup)
    FIELD(std::string, Label);
    FIELD(bool, m_SendAnalytics) = false;
    FIELD(int, StepNumber) = 0;
    FIELD(std::string, StepName) = "Tutorial";
    FIELD(float, SpawnTime) = 0; // seconds after the wave before it began
    FIELD(std::vector<EnemyWaveBlockParallel>, Blocks); // one after another

    int GetAllEnemyCount() const;
};

/// The waves of a stage.
class SpawnSetting final : public SettingObject {
    DESCRIBED(SpawnSetting, SettingObject)
public:
    FIELD(float, BlockLineTimer) = 2; // seconds between the rows of a block
    FIELD(std::vector<EnemyWaveSetup>, Waves);

    bool DoesContainBoss() const;
    template <class Call> void ForEachEnemy(Call&& call) const
    {
        for (const EnemyWaveSetup& wave : Waves)
            for (const EnemyWaveBlockParallel& root : wave.Blocks)
                root.ForEachBlock([&](const EnemyWaveBlock& block) {
                    for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies)
                        call(entry);
                });
    }
};

class SpawnSettingCollection final : public SettingsCollection<SpawnSetting> {
    DESCRIBED(SpawnSettingCollection, SettingsCollection<SpawnSetting>)
};

} // namespace Corvane
