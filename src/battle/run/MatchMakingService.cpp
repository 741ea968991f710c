#include "battle/run/MatchMakingService.h"

#include "battle/BattleMessages.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/UnfinishedRun.h"
#include "cards/ICardService.h"
#include "castle/ICastleService.h"
#include "core/ICrashService.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "inventory/ItemSettingsCollection.h"
#include "shop/IShopService.h"
#include "ui/loading/GameplayLoadingService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/DataModule.h"

namespace Corvane {

namespace {

const RegisterService<MatchMakingService> Registered;

} // namespace

bool MatchMakingService::CanPlay(const StageSettingId& stage) const
{
    if (!stage.IsValid()) {
        Service<ICrashService>().LogException(FailureOf("Broken stageId! Game could not be started!!!"));
        return false;
    }
    if (Service<ICardService>().GetEquipped() < 0) {
        Service<ICrashService>().LogException(FailureOf("StartMatch: Weapon is Invalid!!!"));
        return false;
    }
    return true;
}

eng::Task<bool> MatchMakingService::WaitForTurn()
{
    if (std::exchange(m_IsAwaited, true))
        co_return false;
    co_await eng::until([this] { return !IsPlayerAway(); }, eng::life(lifeMark()));
    const eng::Subscription input = Service<IInputBlockingService>().Block(); // he has asked for the battle
    co_await eng::until([this] { return !m_MatchIsRunning; }, eng::life(lifeMark()));
    m_IsAwaited = false;
    co_return true;
}

eng::Subscription MatchMakingService::TakeTurn()
{
    m_MatchIsRunning = true;
    return eng::Subscription([end = eng::Callback<>(this, &MatchMakingService::EndTurn)] {
        if (!end.isGone())
            end();
    });
}

eng::Task<MatchStart> MatchMakingService::StartGameplay(StageSettingId stageSettingId)
{
    if (!CanPlay(stageSettingId))
        co_return MatchStart::NotPossible;
    const auto& campaign = Service<ICastleService>();
    MatchRequest request;
    request.Castle = campaign.GetCastleSettingId(stageSettingId);
    request.Stage = stageSettingId;
    request.Price = {{Settings<ItemSettingsCollection>().EnergyID, stageSettingId->EnergyCost}};
    request.PriceSource = campaign.GetStageSource(campaign.GetSelectedDifficulty(request.Castle));
    const MatchStart start = co_await PlayInstant(std::move(request));
    if (start == MatchStart::CannotPay)
        Service<IShopService>().OpenShop(ShopVisit::For(Settings<ItemSettingsCollection>().EnergyID));
    co_return start;
}

std::shared_ptr<MatchData> MatchMakingService::MakeMatch(const MatchRequest& request) const
{
    const ScenerySettingId& hub = Settings<GameScenerySettingCollection>().MainScenery;
    const auto match = std::make_shared<MatchData>();
    match->LocationId = request.Castle;
    match->StageId = request.Stage;
    match->GameplayBehaviourId = request.Castle->GameplayBehaviourId;
    match->EventId = request.Event;
    match->WasAlreadyFinished = !request.Event.IsEmpty(); // events have all speeds from the start
    match->MainUnitUid = Service<ICardService>().GetEquipped();
    match->CloseUntilSceneryId = request.BackToScenery.IsEmpty() ? hub : request.BackToScenery;
    match->CloseUntilData = request.BackToData;
    match->Host = request.Host ? request.Host : &Service<IRunHost>();
    match->Host->Prepare(*match);
    return match;
}

eng::Task<MatchStart> MatchMakingService::PlayInstant(MatchRequest request)
{
    if (!co_await WaitForTurn() || !CanPlay(request.Stage))
        co_return MatchStart::NotPossible;
    auto& run = Service<UnfinishedRun>();
    if (!run.Begin(request.Price, request.PriceSource))
        co_return MatchStart::CannotPay;
    std::shared_ptr<MatchData> match;
    try {
        match = MakeMatch(request);
    } catch (...) { // broken data cost the player nothing
        run.End();
        throw;
    }
    const eng::Subscription turn = TakeTurn();
    m_MatchData = match;
    m_IsBack = false;
    Service<IUserSave>().SaveNow();
    const bool wasPlayed = co_await Guard(Play(match));
    run.End();
    co_await GoBack(match);
    m_IsBack = true;
    Service<IUserSave>().SaveNow();
    co_await eng::delay(1, eng::Clock::Real, eng::life(lifeMark())); // so that runs never follow at once
    co_return wasPlayed ? MatchStart::Played : MatchStart::NotPossible;
}

eng::Task<bool> MatchMakingService::Guard(eng::Task<bool> work) const
{
    const eng::CancelToken life = eng::life(lifeMark());
    try {
        co_return co_await std::move(work);
    } catch (...) {
        if (life.isCancelled())
            throw;
        Service<ICrashService>().LogException(std::current_exception(), "The run had to end");
        co_return false;
    }
}

eng::Task<bool> MatchMakingService::Play(std::shared_ptr<MatchData> match)
{
    eng::Subscription input = Service<IInputBlockingService>().Block();
    Messages::Publish(BattleMessages::BATTLE_STARTED, match->StageDifficulty);
    auto& loading = Service<GameplayLoadingService>();
    co_await loading.Show();

    SceneryData data;
    data.Add(match);
    co_await Service<ISceneryService>()
        .Show(match->GameplayBehaviourId->GameplaySceneryId, std::move(data))
        .WaitForShow();
    auto& gameplay = Service<IContextProvider>().GetCurrentSceneContext()->Service<GameplayService>();
    const bool canBePlayed = co_await gameplay.PrepareGameplay(match);
    if (canBePlayed) {
        co_await loading.Hide();
        input.end();
    }
    co_await gameplay.WaitForFinish();
    co_return canBePlayed;
}

eng::Task<> MatchMakingService::GoBack(std::shared_ptr<MatchData> match)
{
    const eng::Subscription input = Service<IInputBlockingService>().Block();
    const eng::Subscription commands = Service<ICommandService>().Block();
    auto& loading = Service<GameplayLoadingService>();
    co_await loading.Show();
    co_await Guard(ChangeSceneries(match));
    co_await loading.Hide();
}

eng::Task<bool> MatchMakingService::ChangeSceneries(std::shared_ptr<MatchData> match)
{
    auto& sceneries = Service<ISceneryService>();
    const std::vector<ScenerySettingId> way = sceneries.GetSceneryStack();
    const bool isOnWay = std::ranges::find(way, match->CloseUntilSceneryId) != way.end();
    co_await sceneries.CloseUntil(
        isOnWay ? match->CloseUntilSceneryId : Settings<GameScenerySettingCollection>().MainScenery,
        ISceneryService::Included::No, isOnWay ? match->CloseUntilData : SceneryData());
    if (!match->ShowAfterwardsId.IsEmpty()) {
        const eng::Task<ScreenView*> shown
            = sceneries.Show(match->ShowAfterwardsId, std::move(match->ShowAfterwardsData)).WaitForShow();
        co_await eng::until([&shown] { return !shown.pending(); }, eng::life(lifeMark()));
    }
    co_return true;
}

} // namespace Corvane
