#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

class AgentService;
class EnemySpawnService;
class GameService;
class ParticleManager;
class ProjectileManager;
class StateMachineController;
class WallDefendedBase;
struct MatchData;

/// A screen that the player wants to see in the middle of a battle.
struct SceneryRequest final : Locatable {
    ScenerySettingId SceneryId;
    SceneryData Data;
};

/// Hosts one run at a time: moves it through its phases, and the battle frame by frame. Whatever fails in it
/// ends it as a loss, with everything cleared and the player's hands free.
class GameplayService final : public IInitializeWithContext, public IUpdateable, public IGameState {
public:
    GameplayService();
    ~GameplayService() override;
    void Initialize(IContext& context) override;
    void DeInitialize() override;
    void OnUpdate(float time) override;
    void OnAppGamePause(bool isPaused) override;

    // --- for match making
    eng::Task<bool> PrepareGameplay(std::shared_ptr<MatchData> match); // whether it can be played
    eng::Task<> WaitForFinish();

    // --- for screens
    /// None between runs.
    MatchData* GetMatchData() const { return m_MatchData.get(); }
    int GetWaveNumber() const; // from 1
    int GetEnemiesLeft() const; // on the field and still to come
    /// From 0 to 1, each wave as much as any other. None is further than its boss is beaten. It never
    /// shrinks.
    float GetProgress() const { return m_Wave.Progress; }
    int GetGameDuration() const { return static_cast<int>(m_GameplayTimer); } // whole seconds
    std::optional<float> GetSecondsLeft() const; // until it's lost; none: it may take for ever
    bool IsNearlyLost() const; // most of the wall, or of the time
    void LeaveGameplay(); // as a loss, with the share of the reward
    void OpenSceneryInGameplay(const ScenerySettingId& scenery, SceneryData data = {}); // the battle stands
    /// After the result; the player goes back to where he came from, and on to that scenery.
    void ExitGameplay(const ScenerySettingId& showAfterwards = {}, SceneryData data = {});

    eng::Notice<> StageWon; // the run may go on with another one

    /// Whether the pause page opens when the game goes to the background; each run begins with a yes.
    void AllowAppPause(bool isAllowed) { m_AllowsAppPause = isAllowed; }

    // --- for the phases of the run
    void SetStageAttributes(const BasicAttributeProviderSetting& attributes); // of its enemies
    void StartGameplay(); // the battle stands, and its clock begins
    void UpdateGameplay(float time); // moves it by one frame
    bool ConsumeWantToLeaveGameplay() { return std::exchange(m_WantToLeaveGameplay, false); }
    std::unique_ptr<SceneryRequest> ConsumeWantToShowScenery() { return std::move(m_WantToShowScenery); }
    void CelebrateStage(); // that is won
    void ClearStage(); // nothing of it stays but the wall and those on it
    void PrepareEndOfGameplay(bool win); // nobody else comes, and the match data tell how it went
    void EndOfGameplay(); // clears the field
    void Abort(std::exception_ptr failure);

private:
    enum class Phase { None, Preparing, Running };
    void FinishRun();
    void ForCrew(const auto& act); // and the animator of each
    void OnWaveSpawned(int waveNumber);
    void MeasureProgress();

    IContext* m_Context = nullptr;
    GameService* m_GameService = nullptr;
    WallDefendedBase* m_WallDefendedBase = nullptr;
    ProjectileManager* m_ProjectileManager = nullptr;
    ParticleManager* m_ParticleManager = nullptr;
    EnemySpawnService* m_EnemySpawnService = nullptr;
    AgentService* m_AgentService = nullptr;

    std::shared_ptr<MatchData> m_MatchData;
    std::unique_ptr<StateMachineController> m_StateMachine; // none between runs
    AttributeProvider m_StageAttributeProvider;
    Phase m_Phase = Phase::None;
    bool m_FieldIsUsed = false;
    bool m_AllowsAppPause = true;
    int m_FailedFrames = 0; // in a row
    struct Wave {
        int Index = 0; // of the last one that began
        int Size = 0; // as large as it ever was, with those who were left of the waves before
        float Progress = 0; // of the stage
    };
    Wave m_Wave;
    float m_GameplayTimer = 0; // seconds at the speed that players see

    bool m_WantToLeaveGameplay = false;
    std::unique_ptr<SceneryRequest> m_WantToShowScenery;
    // The run ends at the next frame's start: its phases may be the ones who ask for it.
    bool m_WantsToExit = false;
    std::exception_ptr m_Failure;
};

} // namespace Corvane
