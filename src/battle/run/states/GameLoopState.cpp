#include "battle/run/states/GameLoopState.h"

#include "battle/agents/AgentService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunCards.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/states/EndState.h"
#include "core/ICrashService.h"
#include "engine/app/App.h"
#include "engine/input/Input.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

eng::Task<> GameLoopStateBase::OnInitialize(IContext& context)
{
    m_EnemySpawnService = context.Services().Require<EnemySpawnService>();
    m_AgentService = context.Services().Require<AgentService>();
    m_WallDefendedBase = context.Services().Require<WallDefendedBase>();
    m_Cards = context.Services().Get<IRunCards>();
    return RunState::OnInitialize(context);
}

void GameLoopStateBase::Enter(const DependencyLocator&)
{
    m_BackBlock = Service<IInputBlockingService>().Block(IInputBlockingService::Blocks::BackOnly);
    Gameplay().ConsumeWantToShowScenery(); // it was asked for under another screen
    Gameplay().OnAppGamePause(eng::App::current().isPaused()); // no battle goes on without its player
}

void GameLoopStateBase::Exit()
{
    m_BackBlock.end();
    m_HasFought = m_ComesToRest = false;
}

void GameLoopStateBase::Update(float time)
{
    const bool isDecided = Gameplay().GetEnemiesLeft() == 0; // though the last one may still have to fall
    if (!m_EnemySpawnService->MoreIsComing() && m_AgentService->AreAllEnemiesDead()) {
        m_StateController->SwitchState<BaseWinState>();
    } else if (!isDecided
        && (m_WallDefendedBase->IsDestroyed() || Gameplay().GetSecondsLeft().value_or(1) <= 0)) {
        m_StateController->SwitchState<BaseLoseState>();
    } else if (Gameplay().ConsumeWantToLeaveGameplay()) {
        EndStateSetup leave;
        leave.InstantShow = true;
        m_StateController->SwitchState<BaseLoseState>({&leave});
    } else if (const auto scenery = WantedScenery()) {
        m_StateController->SwitchState<BasePauseState>({scenery.get()});
    } else if (m_Cards && m_Cards->ShouldSwitchToRollState()) {
        if (HasComeToRest())
            m_StateController->SwitchState<BaseRollState>();
        else
            Gameplay().UpdateGameplay(time);
    } else {
        m_HasFought = true;
        if (std::exchange(m_ComesToRest, false)) // others fell meanwhile: it is too late for cards
            ToFullSpeed();
        Gameplay().UpdateGameplay(time);
    }
}

/// Who has earned a choice of cards sees the enemy fall first. One that was due before comes at once.
bool GameLoopStateBase::HasComeToRest()
{
    constexpr float Seconds = 0.35f, SecondsForBoss = 1.5f; // he is larger, and bursts later
    auto& speed = Service<GameService>();
    if (m_HasFought && !std::exchange(m_ComesToRest, true))
        eng::detach(speed.SetSpeedInPausedGame(
            0, m_AgentService->IsBossFalling() ? SecondsForBoss : Seconds, eng::Ease::InCubic));
    return !m_HasFought || speed.CurrentGameSpeed() == 0;
}

/// One that was asked for, or what the back key opens over the battle's screen.
std::unique_ptr<SceneryRequest> GameLoopStateBase::WantedScenery()
{
    if (auto asked = Gameplay().ConsumeWantToShowScenery())
        return asked;
    if (!eng::Input::current().wasKeyPressed(eng::Key::Escape))
        return nullptr;
    auto& blocking = Service<IInputBlockingService>();
    m_BackBlock.end();
    const bool isBackBlocked = blocking.IsBackBlocked(); // by anybody else
    m_BackBlock = blocking.Block(IInputBlockingService::Blocks::BackOnly);
    const ScenerySetting* top = Service<ISceneryService>().GetTopScenery().GetSettings();
    if (isBackBlocked || !top)
        return nullptr;
    if (top->CloseSceneryId.IsEmpty()) {
        Service<ICrashService>().LogException(
            FailureOf("the back key opens nothing over the battle: no CloseSceneryId in " + top->GetName()));
        return nullptr;
    }
    auto request = std::make_unique<SceneryRequest>();
    request->SceneryId = top->CloseSceneryId;
    return request;
}

} // namespace Corvane
