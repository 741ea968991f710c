#include "battle/run/GameplayService.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/AnimatorController.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/IRunCards.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/PlayerWasAway.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "core/ICrashService.h"
#include "engine/tasks/Wait.h"
#include "framework/GameMessageChannels.h"
#include "framework/RegisterService.h"
#include "framework/StateMachineController.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "userdata/CommonData.h"

namespace Corvane {

namespace {

const RegisterService<GameplayService> Registered;

/// Who reads the log of a battle that went wrong sees how far it had come.
class PhaseLog final : public IStateMachineListener {
    void Changed(BaseState*, BaseState* current) override
    {
        eng::logInfo("the run goes on with " + eng::className(*current));
    }
} s_PhaseLog;

float HealthLeft(const EnemyBase& enemy)
{
    return static_cast<float>(enemy.GetCurrentHealth()) / static_cast<float>(enemy.GetMaxHealth());
}

/// Of several the one who has most left.
void TellWhoStands(const AgentService::Enemies& bosses, MatchData& match)
{
    match.Boss = {};
    match.BossLeft = 0;
    for (const eng::Handle<EnemyBase>& boss : bosses)
        if (const float left = boss ? HealthLeft(*boss) : 0; left > match.BossLeft) {
            match.Boss = EnemySettingId(boss->EnemySetting().GetGuid());
            match.BossLeft = left;
        }
}

} // namespace

GameplayService::GameplayService() = default;
GameplayService::~GameplayService() = default;

void GameplayService::Initialize(IContext& context)
{
    m_Context = &context;
    DependencyLocator& services = context.Services();
    m_GameService = services.Require<GameService>();
    m_WallDefendedBase = services.Require<WallDefendedBase>();
    m_ProjectileManager = services.Require<ProjectileManager>();
    m_ParticleManager = services.Require<ParticleManager>();
    m_EnemySpawnService = services.Require<EnemySpawnService>();
    m_AgentService = services.Require<AgentService>();
    m_EnemySpawnService->WaveSpawned.add({this, &GameplayService::OnWaveSpawned});
}

void GameplayService::DeInitialize()
{
    if (m_Phase != Phase::None)
        FinishRun(); // its scene is closed: the game ends
}

// --- the way of a run

eng::Task<bool> GameplayService::PrepareGameplay(std::shared_ptr<MatchData> match)
{
    std::vector<std::unique_ptr<BaseState>> states = match->GameplayBehaviourId->GetMatchStates();
    m_MatchData = std::move(match);
    m_Phase = Phase::Preparing;
    m_FieldIsUsed = m_AllowsAppPause = true;
    m_GameplayTimer = 0;
    m_Wave = {};
    m_FailedFrames = 0;
    m_WantToLeaveGameplay = m_WantsToExit = false;
    m_WantToShowScenery.reset();
    m_Failure = nullptr;
    m_Context->Service<BattleInformationService>().ClearData();
    m_StateMachine = std::make_unique<StateMachineController>(*m_Context, "GameplayService");
    try {
        co_await m_StateMachine->Initialize(std::move(states));
        m_StateMachine->AddListener(s_PhaseLog);
        m_StateMachine->Start({m_MatchData.get()});
    } catch (...) {
        Abort(std::current_exception());
    }
    co_await eng::until([this] { return m_Phase != Phase::Preparing; }, eng::life(lifeMark()));
    co_return m_Phase == Phase::Running;
}

eng::Task<> GameplayService::WaitForFinish()
{
    co_await eng::until([this] { return m_Phase == Phase::None; }, eng::life(lifeMark()));
}

void GameplayService::SetStageAttributes(const BasicAttributeProviderSetting& attributes)
{
    const int level = m_Context->UserData().Require<IUserLevelData>()->GetLevel();
    m_StageAttributeProvider.Initialize(attributes, level);
    m_Context->Service<AttributeSystemService>().RegisterProvider(m_StageAttributeProvider);
    if (auto* cards = m_Context->Services().Get<IRunCards>())
        cards->EnemiesChanged();
}

void GameplayService::StartGameplay()
{
    m_GameplayTimer = 0;
    m_Phase = Phase::Running;
}

void GameplayService::CelebrateStage()
{
    ForCrew([cheer = m_Context->Settings<GameplayCommonSetting>().CheerAnimation](
                UnitBase&, AnimatorController& fighter) { fighter.Play(cheer); });
    StageWon.tell();
}

void GameplayService::ForCrew(const auto& act)
{
    for (const eng::Handle<UnitBase>& unit : m_AgentService->SpawnedUnits())
        if (AnimatorController* fighter = unit ? unit->Crew() : nullptr)
            act(*unit, *fighter);
}

void GameplayService::ClearStage()
{
    m_EnemySpawnService->GameplayEnd();
    m_ProjectileManager->Clear(ProjectileManager::ClearCache::No); // before those who shot them
    m_AgentService->ResetGameplay(AgentService::NextPhase::Floor);
    m_ParticleManager->Clear(ParticleManager::ClearCache::No);
    m_Wave = {};
}

void GameplayService::PrepareEndOfGameplay(bool win)
{
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false);
    m_MatchData->Win = win;
    m_MatchData->SecondsLeft = GetSecondsLeft(); // before the waves go
    m_MatchData->Health = m_WallDefendedBase->GetCurrentHealth();
    m_MatchData->MaxHealth = m_WallDefendedBase->GetMaxHealth();
    m_MatchData->WorstEnemy = m_WallDefendedBase->GetWorstEnemy();
    m_MatchData->Wave = m_EnemySpawnService->GetWaveIndex();
    m_MatchData->WaveCount = m_EnemySpawnService->GetMaxWaveNumber();
    m_MatchData->Progress = m_Wave.Progress;
    TellWhoStands(m_AgentService->ActiveBosses(), *m_MatchData);
    m_MatchData->Duration = static_cast<float>(GetGameDuration());
    m_MatchData->SpawnedWeaponAndHeroes = m_AgentService->GetNamesOfSpawnedUnits();
    m_MatchData->Heroes = m_AgentService->GetSpawnedHeroes();
    m_EnemySpawnService->GameplayEnd();
    if (win)
        CelebrateStage();
    else if (m_WallDefendedBase->IsDestroyed()) // else time is up, or the player leaves
        ForCrew([fall = m_Context->Settings<GameplayCommonSetting>().FallAnimation](
                    UnitBase& unit, AnimatorController& fighter) {
            unit.ResetUnit(); // or a beam would stay without its hero
            fighter.Play(fall);
        });
}

void GameplayService::EndOfGameplay()
{
    if (!std::exchange(m_FieldIsUsed, false))
        return;
    if (auto* cards = m_Context->Services().Get<IRunCards>())
        cards->EndRollSession();
    m_Context->Service<UnitSpawnService>().GameplayEnd();
    m_EnemySpawnService->GameplayEnd();
    m_ProjectileManager->Clear(ProjectileManager::ClearCache::Yes); // before those who shot them
    m_AgentService->GameplayEnd();
    m_ParticleManager->Clear(ParticleManager::ClearCache::Yes);
    if (auto* flyOvers = m_Context->Services().Get<IFlyOverManager>())
        flyOvers->Clear(IFlyOverManager::Cache::Keep);
    m_WallDefendedBase->DeInitialize();
    m_Context->Service<AttributeSystemService>().UnRegisterProvider(m_StageAttributeProvider);
    m_StageAttributeProvider.Clear();
}

void GameplayService::Abort(std::exception_ptr failure)
{
    m_Failure = std::move(failure);
    m_WantsToExit = true;
}

void GameplayService::FinishRun()
{
    m_WantsToExit = false;
    if (m_Failure && !eng::isCancelled(m_Failure))
        m_Context->Service<ICrashService>().LogException(
            std::exchange(m_Failure, nullptr), "The run had to end");
    if (m_Phase == Phase::Running) {
        auto* common = m_Context->UserData().Require<CommonData>();
        common->AddGameplayTime(eng::TimeSpan::ofSeconds(static_cast<double>(m_GameplayTimer)));
        common->Save();
    }
    m_Phase = Phase::None;
    eng::guard(nullptr, [this] { // whatever fails: the player goes back
        m_StateMachine->Finish();
        m_StateMachine->DeInitialize();
    });
    m_StateMachine.reset(); // ends what its states still wait for
    eng::guard(nullptr, [this] { EndOfGameplay(); });
    m_GameService->EndGameplay();
    if (auto* sound = m_Context->Services().Get<ISoundService>())
        sound->ClearAudioActions();
    m_MatchData.reset();
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false);
    Messages::Publish(GameMessageChannels::GAMEPLAY_END);
}

// --- frames

void GameplayService::OnUpdate(float time)
{
    if (m_Phase == Phase::None)
        return;
    if (m_WantsToExit) {
        FinishRun();
        return;
    }
    constexpr int MostFailures = 30; // one after the other: the battle doesn't recover
    try {
        m_StateMachine->Update(time);
        m_FailedFrames = 0;
    } catch (...) {
        if (++m_FailedFrames == 1)
            eng::reportFailure(std::current_exception());
        else if (m_FailedFrames == MostFailures)
            Abort(std::current_exception());
    }
}

void GameplayService::UpdateGameplay(float time)
{
    if (!m_MatchData->IsOver()) // then everybody cheers, and results tell how long the battle took
        m_GameplayTimer += time / m_GameService->GetSpeedMultiplier();
    m_WallDefendedBase->OnUpdate(time);
    m_ProjectileManager->OnUpdate(time);
    m_EnemySpawnService->OnUpdate(time);
    m_AgentService->OnUpdate(time);
    m_ParticleManager->OnUpdate(time);
    MeasureProgress();
}

void GameplayService::MeasureProgress()
{
    if (m_MatchData->IsOver()) // nobody else comes
        return;
    if (const int wave = m_EnemySpawnService->GetWaveIndex(); wave != m_Wave.Index)
        m_Wave = {wave, 0, m_Wave.Progress};
    int left = GetEnemiesLeft() - m_EnemySpawnService->GetEnemiesOfLaterWaves();
    m_Wave.Size = std::max(m_Wave.Size, left); // some call others
    if (m_Wave.Size == 0)
        return;
    float beaten = 1; // of its boss: else he would be one of many
    for (const eng::Handle<EnemyBase>& boss : m_AgentService->ActiveBosses())
        if (boss && !boss->IsDeadOrInCache()) {
            --left;
            beaten = std::min(beaten, 1 - HealthLeft(*boss));
        }
    const float fallen = std::min(beaten, 1 - static_cast<float>(left) / static_cast<float>(m_Wave.Size));
    m_Wave.Progress = std::max(m_Wave.Progress,
        (static_cast<float>(m_Wave.Index) + fallen)
            / static_cast<float>(m_EnemySpawnService->GetMaxWaveNumber()));
}

std::optional<float> GameplayService::GetSecondsLeft() const
{
    if (m_MatchData && m_MatchData->IsOver())
        return m_MatchData->SecondsLeft;
    const float limit = m_MatchData ? m_MatchData->Host->GetTimeLimit(GetWaveNumber()) : 0;
    return limit > 0 ? std::optional(limit - static_cast<float>(m_GameplayTimer)) : std::nullopt;
}

bool GameplayService::IsNearlyLost() const
{
    constexpr float LeastOfTheWall = 0.5f, LeastSeconds = 10;
    return m_Phase == Phase::Running
        && (m_WallDefendedBase->GetHealthPercentage() < LeastOfTheWall
            || GetSecondsLeft().value_or(LeastSeconds) < LeastSeconds);
}

void GameplayService::OnWaveSpawned(int waveNumber)
{
    m_MatchData->Host->WaveStarts(*m_MatchData, waveNumber);
    m_WallDefendedBase->OnWaveSpawned();
}

// --- what screens ask and want

int GameplayService::GetWaveNumber() const
{
    return m_EnemySpawnService->GetWaveIndex() + 1;
}

int GameplayService::GetEnemiesLeft() const
{
    return m_EnemySpawnService->GetEnemiesToCome()
        + static_cast<int>(std::ranges::count_if(m_AgentService->ActiveEnemies(),
            [](const eng::Handle<EnemyBase>& enemy) { return enemy && !enemy->IsDeadOrInCache(); }));
}

void GameplayService::LeaveGameplay()
{
    m_WantToLeaveGameplay = true;
}

void GameplayService::OpenSceneryInGameplay(const ScenerySettingId& scenery, SceneryData data)
{
    m_WantToShowScenery = std::make_unique<SceneryRequest>();
    m_WantToShowScenery->SceneryId = scenery;
    m_WantToShowScenery->Data = std::move(data);
}

void GameplayService::ExitGameplay(const ScenerySettingId& showAfterwards, SceneryData data)
{
    if (m_Phase == Phase::None)
        return;
    m_MatchData->ShowAfterwardsId = showAfterwards;
    m_MatchData->ShowAfterwardsData = std::move(data);
    m_WantsToExit = true;
}

void GameplayService::OnAppGamePause(bool isPaused)
{
    const ScenerySettingId& scenery = m_Context->Settings().Require<GameplayCommonSetting>()->PauseScenery;
    if (!isPaused || !m_AllowsAppPause || m_Phase != Phase::Running || scenery.IsEmpty())
        return;
    OpenSceneryInGameplay(scenery, {PlayerWasAway()});
}

} // namespace Corvane
