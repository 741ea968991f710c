#include "battle/run/states/EndState.h"

#include "ads/IAdvertisementPlayer.h"
#include "battle/BattleMessages.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/RunAnalytics.h"
#include "castle/ICastleService.h"
#include "engine/tasks/Join.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/DataModule.h"

namespace Corvane {

void EndState::Enter(const DependencyLocator& dataDelivery)
{
    const auto* setup = dataDelivery.Get<EndStateSetup>();
    Run(End(setup && setup->InstantShow ? Show::AtOnce : Show::AfterSlowMotion));
}

/// Result and reward go into one save: a game that is closed during the slow motion loses neither.
GameFinishData EndState::Record(bool win) const
{
    const MatchData& match = Match();
    auto& castle = Service<ICastleService>();
    const auto share = [](auto part, auto whole) {
        return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0;
    };
    constexpr float LeastOfAVictory = 0.001f; // the last enemy may take the wall along: 0 is a defeat
    castle.UpdateStageData(match.StageId,
        win ? std::max(share(match.Health, match.MaxHealth), LeastOfAVictory) : 0,
        static_cast<float>(Gameplay().GetGameDuration()), match.StageDifficulty);
    GameFinishData finish;
    finish.StageSettingId = match.StageId;
    finish.StageDifficulty = match.StageDifficulty;
    finish.RewardInfo = castle.ClaimStageReward(
        match.StageId, match.StageDifficulty, win ? 1 : share(match.Wave, match.WaveCount));
    if (win)
        finish.NumberOfStars = castle.GetNumberOfStars(match.StageId, StageDifficulty::Common);
    return finish;
}

eng::Task<> EndState::EndCampaignRun(bool win, Show show)
{
    eng::Subscription input = Service<IInputBlockingService>().Block();
    const RunAnalytics analytics(Context());
    Gameplay().PrepareEndOfGameplay(win);
    if (win)
        analytics.StageIsWon(Match());
    GameFinishData finish = Record(win);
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
    analytics.StageEnds(Match());

    const GameplayBehaviourSetting& behaviour = *Match().GameplayBehaviourId.operator->();
    const AdvertisementActionSettingId interstitial
        = win ? behaviour.GameplayWinInterstitialActionId : behaviour.GameplayLoseInterstitialActionId;
    if (!interstitial.IsEmpty()) {
        input.end();
        co_await eng::attach(Service<IAdvertisementPlayer>().Show(interstitial), Life());
        input = Service<IInputBlockingService>().Block();
    }
    const ScenerySettingId result = win ? behaviour.WinSceneryId : behaviour.GetLoseScreen(Context());
    if (result.IsEmpty()) {
        Gameplay().ExitGameplay();
    } else {
        auto shown = Service<ISceneryService>().Show(result, SceneryData(std::move(finish)));
        co_await eng::attach(shown.WaitForShow(), Life());
        Gameplay().EndOfGameplay();
    }
    if (win) {
        Messages::Publish(BattleMessages::BATTLE_WON);
        Service<IUserSave>().Save(); // quests and awards count it only now
    }
}

} // namespace Corvane
