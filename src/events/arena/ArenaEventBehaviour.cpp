#include "events/arena/ArenaEventBehaviour.h"

#include "abilities/loot/RollTableService.h"
#include "ads/IAnalyticGameService.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "castle/BattleOutfit.h"
#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageRewards.h"
#include "events/arena/ArenaService.h"
#include "events/eventery/EventData.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <numeric>

namespace Corvane {

namespace {

const NeededMembers<ArenaEventSetting> Needed{"Ranks"};

} // namespace

std::unique_ptr<BaseEventeryEventBehaviour> ArenaEventSetting::CreateEventBehaviour() const
{
    return std::make_unique<ArenaEventBehaviour>();
}

ItemList ArenaEventSetting::GetTopRewards() const
{
    ItemList rewards;
    for (const WinCountReward& day : SettingsManager::Get<ArenaSettings>()->WinCountRewards)
        rewards.push_back(day.Reward);
    return rewards;
}

const ArenaRankSetting& ArenaEventSetting::GetRank(int rank) const
{
    static const ArenaRankSetting none;
    return Ranks.empty() ? none : Ranks[std::min(static_cast<size_t>(std::max(rank, 0)), Ranks.size() - 1)];
}

// --- what it offers

LeagueSetting::Place ArenaEventBehaviour::GetLeaguePlace() const
{
    return Service<LeaguesService>().GetPlace();
}

const ArenaRankSetting& ArenaEventBehaviour::GetRank() const
{
    return Setting().GetRank(GetLeaguePlace().Rank);
}

bool ArenaEventBehaviour::CanPlay() const
{
    return Service<ArenaService>().HasTicket();
}

int ArenaEventBehaviour::GetWinTrophies() const
{
    return GetRank().WinTrophies;
}

const std::vector<ElementSettingId>& ArenaEventBehaviour::GetPossibleElements() const
{
    static const std::vector<ElementSettingId> all;
    const std::vector<PossibleElements>& weeks = Setting().m_WeeklyElements;
    if (weeks.empty())
        return all;
    constexpr int64_t Week = 7 * eng::TimeSpan::TicksPerDay; // they begin on Mondays, like the calendar's
    return weeks[static_cast<size_t>(Now().ticks() / Week) % weeks.size()].Elements;
}

RewardPreview ArenaEventBehaviour::GetWinRewardsPreview() const
{
    const RollTableSettingId& table = GetRank().Rewards;
    return table.IsEmpty() ? RewardPreview() : Service<RollTableService>().GetRewardPreview(table);
}

EventNews ArenaEventBehaviour::GetNews() const
{
    return Service<ArenaService>().HasActionsWaiting() ? EventNews::Waiting : EventNews::None;
}

// --- a battle

MatchRequest ArenaEventBehaviour::GetRequest()
{
    MatchRequest request;
    request.Castle = Setting().m_LocationId;
    request.Stage = Setting().m_LocationId->Stages.front();
    request.BackToScenery = Setting().m_EventScenery;
    request.BackToData = {EventData(EventId())};
    request.Event = EventId();
    request.Host = this;
    request.Price = {Settings<ArenaSettings>().Ticket};
    request.PriceSource = Setting().m_InventorySource;
    return request;
}

eng::Task<> ArenaEventBehaviour::OnPlayClick()
{
    co_await Service<MatchMakingService>().PlayInstant(GetRequest());
}

void ArenaEventBehaviour::Prepare(MatchData& match)
{
    Service<ArenaService>().BattleBegins();
    const LeaderboardUserData& board
        = Service<LeaderboardsService>().GetBoard(Settings<ArenaSettings>().m_LeaderboardSettingId);
    match.StageId = *match.LocationId->GetStage(board.LevelIndex, CastleSetting::AtEnd::StartAgain);
    if (Setting().HasLineUp)
        match.MainUnitUid = -1;
    m_Wave = 0;
}

BasicAttributeProviderSetting ArenaEventBehaviour::GetEnemyAttributes(const MatchData& match) const
{
    const LeagueSetting::Place place = GetLeaguePlace();
    return match.LocationId->CommonGlobalAttributes.GetAttributesForArena(
        Service<LeaguesService>().GetScore(), place.Tier ? place.Tier->DifficultyMultiplier : 1, 0);
}

RollSession ArenaEventBehaviour::GetCards(const MatchData& match) const
{
    RollSession session;
    session.Rules = match.StageId->GetBonusAbilityRollRules(Context());
    session.HasLineUp = Setting().HasLineUp;
    session.Steps = Setting().m_WavesIncludingRollTable;
    session.GetStep = [this] { return m_Wave; };
    session.Elements = GetPossibleElements();
    return session;
}

void ArenaEventBehaviour::BattleStarts(const MatchData& match)
{
    Service<IAnalyticGameService>().ArenaStart({
        .Name = EventId().ToString(),
        .ArenaRank = GetLeaguePlace().Rank,
        .SpawnPreset = match.StageId->SpawnPreset.ToString(),
        .Outfit = GetBattleOutfit(Context()),
    });
}

float ArenaEventBehaviour::GetTimeLimit(int waveNumber) const
{
    const std::vector<float>& seconds = Setting().SecondsPerWave;
    const size_t count = std::min(static_cast<size_t>(std::max(waveNumber, 1)), seconds.size());
    return std::accumulate(seconds.begin(), seconds.begin() + static_cast<ptrdiff_t>(count), 0.f);
}

SceneryData ArenaEventBehaviour::Finish(const MatchData& match)
{
    Service<IAnalyticGameService>().ArenaEnd({
        .Name = EventId().ToString(),
        .ArenaRank = GetLeaguePlace().Rank,
        .Won = match.Win,
        .Wave = match.Wave + 1,
        .Dice = match.DicesUsed,
        .HeroesJson = match.GetSpawnedHeroesJson(),
        .MainWeapon = match.GetMainWeapon(),
    });
    GameFinishData finish;
    finish.StageSettingId = match.StageId;
    const RollTableSettingId table = GetRank().Rewards; // of the rank that was fought for
    ItemList rewards = table.IsEmpty() ? ItemList() : Service<RollTableService>().GetItems(table);
    for (InventoryItemCreateData& item : rewards)
        item.Count = eng::nearestInt(static_cast<float>(item.Count) * match.Completion());
    std::erase_if(rewards, [](const InventoryItemCreateData& item) { return item.Count <= 0; });

    ArenaGameFinishData arena;
    arena.TrophiesGained = match.Win ? GetWinTrophies() : 0;
    const auto chests = Service<LeaguesService>().AddTrophies(arena.TrophiesGained);
    arena.Score = Service<LeaguesService>().GetScore();
    Service<LeaderboardsService>().AddBattle(
        Settings<ArenaSettings>().m_LeaderboardSettingId, match.Win, arena.TrophiesGained);
    Service<ArenaService>().CountBattle();
    finish.RewardInfo = Service<IInventoryController>().ClaimReward(rewards, Setting().m_InventorySource);
    auto& service = Service<ArenaService>();
    if (!chests.empty())
        service.AddPromotion(service.OpenPromotionChests(chests, Setting().m_InventorySource));
    return {finish, arena};
}

std::string ArenaEventBehaviour::GetTitle(const MatchData&) const
{
    return Setting().m_EventName.GetTranslation();
}

std::string ArenaEventBehaviour::GetPlace(const MatchData&) const
{
    return GetLeaguePlace().GetName();
}

ItemList ArenaEventBehaviour::GetDoubled(const RewardInfo& reward) const
{
    return Service<StageRewards>().GetDoubled(reward);
}

RewardInfo ArenaEventBehaviour::ClaimDoubled(const MatchData&, const RewardInfo& reward)
{
    return Service<IInventoryController>().ClaimReward(GetDoubled(reward), Setting().m_InventorySource);
}

} // namespace Corvane
