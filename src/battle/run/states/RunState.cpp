#include "battle/run/states/RunState.h"

#include "battle/run/GameService.h"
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

eng::Task<> RunState::OnInitialize(IContext& context)
{
    SetContext(context);
    m_GameplayService = context.Services().Require<GameplayService>();
    return eng::finished();
}

void RunState::Start(const DependencyLocator& dataDelivery)
{
    m_MatchData = dataDelivery.Require<MatchData>();
}

void RunState::Update(float time)
{
    if (m_UpdateGameplay)
        m_GameplayService->UpdateGameplay(time);
}

void RunState::Run(eng::Task<> work)
{
    eng::detach(Guard(std::move(work), Life(), m_GameplayService));
}

eng::Task<> RunState::LoadEnemies()
{
    auto& enemies = Service<EnemySpawnService>();
    const bool isTimed = Match().Host->GetTimeLimit(1) > 0; // the player can't afford to wait for a boss
    co_await eng::attach(
        enemies.PrepareGameplay(Match().StageId, isTimed ? BossWarning::None : BossWarning::Given), Life());
    for (const ExtraSpawn& extra : Match().Host->GetExtraEnemies(Match()))
        co_await eng::attach(enemies.AddEnemyToExtraSpawn(extra), Life());
}

eng::Task<> RunState::ShowScreen(ScenerySettingId scenery, SceneryData data)
{
    eng::Subscription input = Service<IInputBlockingService>().Block();
    const auto operation = Service<ISceneryService>().Show(scenery, std::move(data));
    const eng::Task<ScreenView*> shown = operation.WaitForShow();
    const eng::Task<ScreenView*> hidden = operation.WaitForHide();
    co_await eng::until([&shown] { return !shown.pending(); }, Life());
    input.end();
    co_await eng::until([&hidden] { return !hidden.pending(); }, Life());
}

void RunState::FightOn(eng::Subscription pause)
{
    Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, true);
    ToFullSpeed(std::move(pause));
    m_StateController->SwitchState<GameLoopStateBase>();
}

void RunState::ToFullSpeed(eng::Subscription pause)
{
    constexpr float Seconds = 0.4f;
    eng::detach(Service<GameService>().UnPausedGameGradually(std::move(pause), Seconds, eng::Ease::OutCubic));
}

eng::Task<> RunState::Guard(eng::Task<> work, eng::CancelToken life, GameplayService* gameplay)
{
    try {
        co_await std::move(work);
    } catch (...) {
        // Also for a wait that was cancelled, say for a screen that can't be shown: nobody else would go on.
        if (!life.isCancelled())
            gameplay->Abort(std::current_exception());
    }
}

} // namespace Corvane
