#include "battle/run/spawning/EnemySpawnService.h"

#include "battle/BattleMessages.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/EnemySpawnPoint.h"
#include "castle/campaign/StageSetting.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

ptrdiff_t CountEnemies(const WavePlan& plan)
{
    return std::ranges::count(plan.Spawns, EnemySpawn::Step::Spawn, &EnemySpawn::What);
}

} // namespace

void EnemySpawnService::Initialize(IContext& context)
{
    m_Context = &context;
    m_AgentService = context.Services().Require<AgentService>();
}

// --- a run

eng::Task<> EnemySpawnService::PrepareGameplay(StageSettingId stageId, BossWarning warning)
{
    GameplayEnd();
    m_BossWarning = warning;
    m_Effects = BattleEffects(*m_Context);
    m_SpawnPointKinds = static_cast<int>(stageId->EnemySpawnPointTemplates.size());
    const SpawnPoints points = m_SpawnPointKinds > 0 ? SpawnPoints::Marked : SpawnPoints::Unmarked;
    const SpawnSetting& preset = *stageId->SpawnPreset;
    if (preset.Waves.empty())
        eng::logError("Settings error: missing waves for this StageSettingId: " + stageId.ToString());
    size_t steps = 0;
    for (const EnemyWaveSetup& wave : preset.Waves) {
        const WavePlan& plan
            = m_Waves
                  .emplace_back(
                      PlanWave(preset, wave, m_Grid, eng::sharedRandom(), points, warning), wave.SpawnTime)
                  .Plan;
        steps += plan.Spawns.size();
        m_EnemiesToCome += static_cast<int>(CountEnemies(plan));
    }
    m_Pending.reserve(steps);
    return m_AgentService->PrepareForSpawn(stageId->GetUniqueEnemies(), stageId->EnemySpawnPointTemplates);
}

eng::Task<> EnemySpawnService::AddEnemyToExtraSpawn(ExtraSpawn extraSpawn)
{
    if (!extraSpawn.EnemyId.IsValid()) {
        eng::logError("Enemy doesn't exists!!!", this);
        co_return;
    }
    co_await m_AgentService->AllocateEnemy(extraSpawn.EnemyId);
    if (extraSpawn.WaveIndex < 0 || extraSpawn.WaveIndex >= GetMaxWaveNumber())
        co_return;
    AddTo(m_Waves[static_cast<size_t>(extraSpawn.WaveIndex)].Plan.Spawns,
        {extraSpawn.Delay, extraSpawn.EnemyId, m_Grid.GetCellCentre(extraSpawn.GridPosition)}, m_BossWarning);
    ++m_EnemiesToCome;
}

void EnemySpawnService::StartGameplay()
{
    m_SpawnTimer = m_Waves.empty() ? 0 : -m_Waves.front().SpawnTime;
    m_NextWaveTime = 0;
    m_GameplayRunning = true;
}

void EnemySpawnService::GameplayEnd()
{
    m_GameplayRunning = m_AnythingSpawned = m_WaveIsRunning = false;
    m_Waves.clear();
    m_Pending.clear();
    m_SpawnPoints.clear();
    m_NextWave = m_NextSpawn = 0;
    m_EnemiesToCome = 0;
}

int EnemySpawnService::GetWaveIndex() const
{
    return std::max(static_cast<int>(m_NextWave) - 1, 0);
}

int EnemySpawnService::GetBossWave() const
{
    const auto last = std::ranges::find_if(m_Waves.rbegin(), m_Waves.rend(), &EnemySpawnService::HasBoss);
    return static_cast<int>(m_Waves.rend() - last);
}

bool EnemySpawnService::EndsWithBoss() const
{
    return !m_Waves.empty() && HasBoss(m_Waves.back());
}

bool EnemySpawnService::HasBoss(const Wave& wave)
{
    return std::ranges::any_of(wave.Plan.Spawns, [](const EnemySpawn& spawn) {
        return spawn.What == EnemySpawn::Step::Spawn && spawn.Enemy->Class == EnemyClass::Boss;
    });
}

int EnemySpawnService::GetEnemiesOfLaterWaves() const
{
    ptrdiff_t enemies = 0;
    for (size_t wave = m_NextWave; wave < m_Waves.size(); ++wave)
        enemies += CountEnemies(m_Waves[wave].Plan);
    return static_cast<int>(enemies);
}

bool EnemySpawnService::IsToCome(const EnemySettingId& enemy) const
{
    return std::any_of(
        m_Waves.begin() + static_cast<ptrdiff_t>(m_NextWave), m_Waves.end(), [&](const Wave& wave) {
            return std::ranges::find(wave.Plan.Spawns, enemy, &EnemySpawn::Enemy) != wave.Plan.Spawns.end();
        });
}

std::vector<EnemySettingId> EnemySpawnService::GetArmy() const
{
    std::vector<EnemySettingId> army;
    for (const Wave& wave : m_Waves)
        for (const EnemySpawn& spawn : wave.Plan.Spawns)
            if (spawn.What == EnemySpawn::Step::Spawn)
                army.push_back(spawn.Enemy);
    return army;
}

float EnemySpawnService::GetLength() const
{
    float last = 0, begin = 0;
    for (size_t wave = 0; wave < m_Waves.size(); ++wave) {
        begin += wave > 0 ? m_Waves[wave].SpawnTime : 0;
        last = std::max(last, begin + m_Waves[wave].Plan.Duration);
    }
    return last;
}

// --- a frame

void EnemySpawnService::OnUpdate(float deltaTime)
{
    if (!m_GameplayRunning)
        return;
    m_SpawnTimer += deltaTime;
    SendDueEnemies();
    if (m_WaveIsRunning && m_SpawnTimer >= m_WaveEndTime) {
        m_WaveIsRunning = false;
        Messages::Publish(BattleMessages::WAVE_ENDED, static_cast<int>(m_NextWave));
    }
    if (m_WaveIsRunning || m_NextWave == m_Waves.size())
        return;
    const bool isFieldEmpty = m_AnythingSpawned && m_AgentService->AreAllEnemiesDead();
    if (m_SpawnTimer >= m_NextWaveTime || isFieldEmpty)
        StartWave();
}

void EnemySpawnService::StartWave()
{
    const WavePlan& plan = m_Waves[m_NextWave++].Plan;
    m_WaveIsRunning = true;
    m_WaveEndTime = m_SpawnTimer + plan.Duration;
    if (m_NextWave < m_Waves.size())
        m_NextWaveTime = m_SpawnTimer + m_Waves[m_NextWave].SpawnTime;

    m_Pending.erase(m_Pending.begin(), m_Pending.begin() + static_cast<ptrdiff_t>(m_NextSpawn));
    m_NextSpawn = 0;
    for (EnemySpawn spawn : plan.Spawns) {
        spawn.Time += m_SpawnTimer;
        m_Pending.push_back(spawn);
    }
    std::ranges::sort(m_Pending, {}, &EnemySpawn::Time);
    WaveSpawned.tell(static_cast<int>(m_NextWave));
    SendDueEnemies();
}

void EnemySpawnService::SendDueEnemies()
{
    while (m_NextSpawn < m_Pending.size() && m_Pending[m_NextSpawn].Time <= m_SpawnTimer)
        Take(m_Pending[m_NextSpawn++]);
}

void EnemySpawnService::Take(const EnemySpawn& spawn)
{
    switch (spawn.What) {
    case EnemySpawn::Step::Announce:
        m_Effects.Play(m_Context->Settings().Require<GameplayCommonSetting>()->BossIncomingAudio);
        BossAnnounced.tell();
        break;
    case EnemySpawn::Step::Spawn:
        --m_EnemiesToCome;
        m_AnythingSpawned = true;
        if (m_AgentService->SpawnEnemy(spawn.Enemy, spawn.Position))
            EnemySpawned.tell(spawn.Enemy);
        break;
    case EnemySpawn::Step::ShowSpawnPoint:
        ShowSpawnPoint(spawn.Position);
        break;
    case EnemySpawn::Step::HideSpawnPoint:
        eng::detach(HideSpawnPoint(spawn.Position));
        break;
    }
}

void EnemySpawnService::ShowSpawnPoint(eng::Vec3 place)
{
    EnemySpawnPoint& point = m_AgentService->ShowEnemySpawnPoint(place, m_SpawnPointKinds);
    m_SpawnPoints.push_back(&point);
    eng::detach(point.PlayShowAnimation());
}

eng::Task<> EnemySpawnService::HideSpawnPoint(eng::Vec3 place)
{
    const auto found
        = std::ranges::find_if(m_SpawnPoints, [place](const eng::Handle<EnemySpawnPoint>& point) {
              return point && point->object().position() == place;
          });
    if (found == m_SpawnPoints.end())
        co_return;
    const eng::Handle<EnemySpawnPoint> point = *found;
    m_SpawnPoints.erase(found);
    const eng::CancelToken life = eng::life(*this);
    co_await point->PlayHideAnimation();
    if (!life.isCancelled() && point)
        m_AgentService->HideEnemySpawnPoint(*point);
}

} // namespace Corvane
