#include "battle/run/states/LoseState.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/states/GameLoopState.h"
#include "engine/tasks/Join.h"
#include "engine/tasks/Wait.h"
#include "framework/GameMessageChannels.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

eng::Task<> LoseState::End(Show show)
{
    const bool hasLeft = show == Show::AtOnce;
    if (!hasLeft && !Match().GameplayBehaviourId->ReviveSceneryId.IsEmpty()
        && Match().Host->OffersRevive(Match())) {
        const bool isRevived = co_await OfferRevive();
        if (isRevived) {
            Revive();
            co_return;
        }
        m_Pause.end();
        show = Show::AtOnce; // it has come to rest already
    }
    co_await EndRun(false, show);
}

eng::Task<bool> LoseState::OfferRevive()
{
    constexpr float SlowMotion = 1; // real seconds
    eng::Subscription input = Service<IInputBlockingService>().Block();
    m_UpdateGameplay = true;
    co_await eng::attach(
        Service<GameService>().SetSpeedInPausedGame(0, SlowMotion, eng::Ease::InCubic), Life());
    m_UpdateGameplay = false;
    m_Pause = Service<GameService>().PauseGame();
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false); // the purchase may be saved

    const int before = Match().RevivesUsed;
    if (Service<GameplayService>().GetEnemiesLeft() == 0) { // the last one fell with the wall
        ++Match().RevivesUsed;
        co_return true;
    }
    const auto offer = Service<ISceneryService>().Show(Match().GameplayBehaviourId->ReviveSceneryId);
    const eng::Task<ScreenView*> shown = offer.WaitForShow();
    const eng::Task<ScreenView*> hidden = offer.WaitForHide();
    co_await eng::until([&shown] { return !shown.pending(); }, Life());
    input.end();
    co_await eng::until([&hidden] { return !hidden.pending(); }, Life()); // also one that can't be shown
    co_return Match().RevivesUsed > before;
}

void LoseState::Revive()
{
    constexpr float SecondsToFullSpeed = 0.4f;
    Service<AgentService>().ResetGameplay(AgentService::NextPhase::Revive);
    Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::No);
    Service<ParticleManager>().Clear(ParticleManager::ClearCache::No);
    Service<EnemySpawnService>().SetTimerPauseForSeconds(
        Settings<GameplayCommonSetting>().ReviveSpawnCooldown);
    Service<WallDefendedBase>().Revive();
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, true);
    eng::detach(Service<GameService>().UnPausedGameGradually(
        std::move(m_Pause), SecondsToFullSpeed, eng::Ease::OutCubic));
    m_StateController->SwitchState<GameLoopStateBase>();
}

} // namespace Corvane
