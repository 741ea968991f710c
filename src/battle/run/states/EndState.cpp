#include "battle/run/states/EndState.h"

#include "ads/IAdvertisementPlayer.h"
#include "battle/BattleMessages.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunCards.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/UnfinishedRun.h"
#include "engine/tasks/Join.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/CommonData.h"

namespace Corvane {

void EndState::Enter(const DependencyLocator& dataDelivery)
{
    Service<UnfinishedRun>().Spend(); // now: a second chance may be offered first, and bought
    m_HadInterstitial = false;
    const auto* setup = dataDelivery.Get<EndStateSetup>();
    Run(End(setup && setup->InstantShow ? Show::AtOnce : Show::AfterSlowMotion));
}

eng::Task<> EndState::EndRun(bool win, Show show)
{
    eng::Subscription input = Service<IInputBlockingService>().Block();
    Gameplay().PrepareEndOfGameplay(win);
    // Now, not after the slow motion: a game that is closed in the middle of it loses nothing.
    SceneryData finish = Match().Host->Finish(Match());
    UserData<CommonData>().MatchFinished(win);
    UserData<CommonData>().Save();
    Messages::Publish(BattleMessages::GameplayBattleCompleted, Match(), win,
        Service<BattleInformationService>().GetCombatTotals());

    auto& speed = Service<GameService>();
    if (show == Show::AfterSlowMotion) {
        m_UpdateGameplay = true;
        const eng::Task<> rest = win ? speed.SetSpeedInPausedGame(1, 1, eng::Ease::OutCubic)
                                     : speed.SetSpeedInPausedGame(0, 1.5f, eng::Ease::InCubic);
        co_await eng::attach(rest, Life());
        m_UpdateGameplay = false;
    }
    speed.Reset();

    input.end();
    co_await ShowInterstitial(win);
    input = Service<IInputBlockingService>().Block();
    if (auto* cards = Context().Services().Get<IRunCards>())
        cards->EndRollSession(); // the result tells what would help next time, without them
    const GameplayBehaviourSetting& behaviour = *Match().GameplayBehaviourId;
    const ScenerySettingId result = win ? behaviour.WinSceneryId : behaviour.GetLoseScreen(Context());
    if (result.IsEmpty()) {
        Gameplay().ExitGameplay();
    } else {
        auto shown = Service<ISceneryService>().Show(result, std::move(finish));
        co_await eng::attach(shown.WaitForShow(), Life());
        Gameplay().EndOfGameplay();
    }
    if (win)
        Messages::Publish(BattleMessages::BATTLE_WON);
}

eng::Task<> EndState::ShowInterstitial(bool win)
{
    const GameplayBehaviourSetting& behaviour = *Match().GameplayBehaviourId;
    const AdvertisementActionSettingId interstitial
        = win ? behaviour.GameplayWinInterstitialActionId : behaviour.GameplayLoseInterstitialActionId;
    if (!interstitial.IsEmpty() && !std::exchange(m_HadInterstitial, true))
        co_await eng::attach(Service<IAdvertisementPlayer>().Show(interstitial), Life());
}

} // namespace Corvane
