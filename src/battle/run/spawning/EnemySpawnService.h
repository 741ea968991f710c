#pragma once

#include "battle/effects/BattleEffects.h"
#include "battle/run/spawning/ExtraSpawn.h"
#include "battle/run/spawning/WavePlan.h"
#include "castle/CastleIds.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace Corvane {

class AgentService;
class EnemySpawnPoint;

/// Sends the waves of a stage, each when its time has come or nobody is left of those before. Its clock is
/// the battle's: it stands whenever that isn't moved.
class EnemySpawnService final : public eng::Component, public IInitializeWithContext {
    DESCRIBED(EnemySpawnService, eng::Component)
    FIELD(SpawnGrid, m_Grid);

public:
    void Initialize(IContext& context) override;

    /// Loads everybody who will come.
    eng::Task<> PrepareGameplay(StageSettingId stageId, BossWarning warning = BossWarning::Given);
    eng::Task<> AddEnemyToExtraSpawn(ExtraSpawn extraSpawn); // between the preparation and the start
    void StartGameplay(); // the time to the first wave begins
    void OnUpdate(float deltaTime);
    void GameplayEnd(); // nobody else comes
    void SetTimerPauseForSeconds(float seconds) { m_SpawnTimer -= seconds; } // all who follow come later

    bool MoreIsComing() const { return m_NextWave < m_Waves.size() || m_NextSpawn < m_Pending.size(); }
    int GetWaveIndex() const; // of the last wave that began, from 0
    int GetMaxWaveNumber() const { return static_cast<int>(m_Waves.size()); }
    int GetBossWave() const; // the last one with a boss, from 1; 0: there is none
    bool EndsWithBoss() const;
    int GetEnemiesToCome() const { return m_EnemiesToCome; } // in this wave and all that follow
    int GetEnemiesOfLaterWaves() const; // in those that haven't begun
    bool IsToCome(const EnemySettingId& enemy) const; // in a wave that hasn't begun
    std::vector<EnemySettingId> GetArmy() const; // everybody in all waves
    float GetLength() const; // seconds from the first of them to the last, if nobody hurries them

    eng::Notice<int> WaveSpawned; // one begins; its number counts from 1
    eng::Notice<> BossAnnounced;
    eng::Notice<const EnemySettingId&> EnemySpawned;

private:
    struct Wave {
        WavePlan Plan;
        float SpawnTime; // seconds after the one before it began
    };
    static bool HasBoss(const Wave& wave);
    void StartWave();
    void SendDueEnemies();
    void Take(const EnemySpawn& spawn);
    void ShowSpawnPoint(eng::Vec3 place);
    eng::Task<> HideSpawnPoint(eng::Vec3 place);

    IContext* m_Context = nullptr;
    BattleEffects m_Effects;
    AgentService* m_AgentService = nullptr;
    std::vector<Wave> m_Waves;
    size_t m_NextWave = 0;
    int m_SpawnPointKinds = 0; // of the stage
    BossWarning m_BossWarning = BossWarning::Given;
    std::vector<eng::Handle<EnemySpawnPoint>> m_SpawnPoints; // that are shown
    std::vector<EnemySpawn> m_Pending; // of the waves that have begun, with the times of this service's clock
    size_t m_NextSpawn = 0; // those before it have come
    int m_EnemiesToCome = 0;
    float m_SpawnTimer = 0; // seconds; below 0 before the first wave
    float m_NextWaveTime = 0;
    float m_WaveEndTime = 0; // when the present wave has sent all that the next one has to wait for
    bool m_WaveIsRunning = false;
    bool m_GameplayRunning = false;
    bool m_AnythingSpawned = false;
};

} // namespace Corvane
