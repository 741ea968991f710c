#pragma once

#include "core/Lifecycle.h"
#include "engine/motion/Ease.h"
#include "engine/objects/Callback.h"

#include <optional>

namespace Corvane {

class GameplayCommonSetting;
class IVipSystemService;

enum class FirstSpeed { Usual, Slowest }; // of a run, until the player has chosen one

/// How fast the game runs, and whether it stands. Nobody else sets the engine's time scale.
class GameService final : public IStarteableWithContext, public IUpdateable {
public:
    void OnStart(IContext& context) override;
    void OnUpdate(float) override { Apply(); }

    /// The game stands as long as one of the answers lives, and goes on at the speed that it had.
    eng::Subscription PauseGame();
    bool GameRunning() const { return m_Pauses == 0 && !m_Ramp; }

    float CurrentGameSpeed() const { return AsPlayersSeeIt(Speed()); } // 0 while the game stands
    eng::Notice<float> SpeedChanged; // to that speed
    bool CanChangeSpeed() const { return m_MaxSpeed > m_MinSpeed; }
    /// Half a step faster, and from the fastest speed back to the slowest: then it answers false.
    bool FastForward();

    // --- a run
    /// At the speed that the player chose last; with a pass for speed, at the one that he chose with it.
    /// Until he does, stages that he has won usually begin at the fastest, and with such a pass all do.
    void StartGameplay(bool isStageCompleted, FirstSpeed first = FirstSpeed::Usual);
    void EndGameplay();
    void Reset(); // to the slowest speed
    /// What the time scale has beside the speed that players see.
    float GetSpeedMultiplier() const { return m_BaseMultiplier * m_RunMultiplier; }

    // --- changes that are seen; in real seconds. A new one ends the one before; so does a pause.
    /// From the present speed; at its end the game has the speed that it had.
    eng::Task<> SetSpeedInPausedGame(float targetSpeed, float duration, eng::Ease ease);
    eng::Task<> UnPausedGameGradually(eng::Subscription pause, float duration, eng::Ease ease);

private:
    void FindSpeeds();
    void OnPassesChanged() { m_HasNewPass = true; }
    float Speed() const;
    float AsPlayersSeeIt(float speed) const { return speed == m_MinSpeed ? m_ShownMinSpeed : speed; }
    void SetSpeed(float speed);
    void Choose(float speed); // also for the next battles
    void Apply();
    void EndPause();
    void EndRamp();
    eng::Task<> Ramp(float from, float to, float duration, eng::Ease ease);

    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    IVipSystemService* m_VipSystemService = nullptr;
    IContext* m_Context = nullptr;
    std::optional<bool> m_IsStageCompleted; // that of the run; none between runs
    FirstSpeed m_FirstSpeed = FirstSpeed::Usual;
    bool m_HasNewPass = false; // its speeds come when the next pause ends
    float m_MinSpeed = 1, m_MaxSpeed = 1;
    float m_ShownMinSpeed = 1; // what players read at the slowest speed
    float m_ChosenSpeed = 1;
    const char* m_SpeedKey = nullptr; // where the player's choice is kept; none before the first run
    std::optional<float> m_Ramp; // the speed while it changes
    int m_RampNumber = 0; // the newest one counts
    int m_Pauses = 0;
    float m_ToldSpeed = 1;
    float m_BaseMultiplier = 1, m_RunMultiplier = 1;
};

} // namespace Corvane
