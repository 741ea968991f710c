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
#include "engine/tasks/Join.h"
#include "framework/GameMessageChannels.h"
#include "ui/sceneries/IInputBlockingService.h"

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
    input.end();
    m_Pause = Service<GameService>().PauseGame();
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false); // the purchase may be saved

    if (Service<GameplayService>().GetEnemiesLeft() == 0) // the last one fell with the wall
        co_return true;
    co_await ShowInterstitial(false);
    const int before = Match().RevivesUsed;
    co_await ShowScreen(Match().GameplayBehaviourId->ReviveSceneryId);
    co_return Match().RevivesUsed > before;
}

void LoseState::Revive()
{
    Service<AgentService>().ResetGameplay(AgentService::NextPhase::Revive);
    Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::No);
    Service<ParticleManager>().Clear(ParticleManager::ClearCache::No);
    Service<EnemySpawnService>().SetTimerPauseForSeconds(
        Settings<GameplayCommonSetting>().ReviveSpawnCooldown);
    Service<WallDefendedBase>().Revive();
    FightOn(std::move(m_Pause));
}

} // namespace Corvane
