#include "events/arena/ArenaService.h"

#include "abilities/loot/ChestService.h"
#include "ads/IAnalyticGameService.h"
#include "events/IEventeryService.h"
#include "events/arena/IArenaCapacitySetting.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "offers/IVipSystemService.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const RegisterService<ArenaService> Registered;

const CheckedClass<ArenaSettings> Checked([](const ArenaSettings& arena) {
    return arena.WinCountRewards.empty() ? Mistakes{"has no WinCountRewards: its days pay nothing"}
                                         : Mistakes();
});

const InventorySource TicketSource("arena", "arena_tickets");
const InventorySource DailySource("arena", "arena_daily_battles");

template <class... Values> std::string Text(const char* term, const Values&... values)
{
    return LocalizedTermId(term).GetTranslationFormatted(values...);
}

/// The arena has something for the player, or something of that kind to tell.
class ConditionArenaNews final : public Condition {
    DESCRIBED(ConditionArenaNews, Condition)
    FIELD(ArenaNews, m_Kind) = ArenaNews::Any;

    bool Holds(const IContext& context) const override
    {
        const auto& arena = context.Service<ArenaService>();
        return m_Kind == ArenaNews::Any ? arena.HasActionsWaiting() : arena.HasNews(m_Kind);
    }
};

} // namespace

void ArenaService::OnStart(IContext&)
{
    m_Settings = &Settings<ArenaSettings>();
    m_Data = &UserData<ArenaUserData>();
    Service<LeaguesService>().SeasonBegan.add({this, &ArenaService::OnSeasonBegan});
    Service<LeaderboardsService>().PeriodBegan.add({this, &ArenaService::OnWeekBegan});
}

bool ArenaService::IsUnlocked() const
{
    const EventeryGroupSettingId& group = m_Settings->m_EventeryGroupSettingId;
    return group.IsValid() && Service<IEventeryService>().IsGroupUnlocked(group);
}

bool ArenaService::HasActionsWaiting() const
{
    if (!IsUnlocked())
        return false;
    for (size_t i = 0; i < m_Settings->WinCountRewards.size(); ++i)
        if (CanClaim(i))
            return true;
    return std::ranges::any_of(
        std::array{ArenaNews::Promotion, ArenaNews::DayEnd, ArenaNews::SeasonEnd, ArenaNews::BoardEnd},
        [this](ArenaNews kind) { return HasNews(kind); });
}

void ArenaService::UpdateBetweenRuns()
{
    if (!IsUnlocked())
        return;
    const auto& time = Service<ITimeService>();
    if (m_Data->m_DailyEndTime == eng::DateTime()) // the arena has just opened
        FillTickets();
    const eng::DateTime now = time.Now();
    const Condition* day = m_Settings->DailyEventTimeCondition.get();
    if (m_Data->m_DailyEndTime.IsOver(now, EndOfDay(day, now + Journey, Context())))
        EndDay(EndOfDay(day, now, Context()));
    CheckTicketGeneration(time.UtcNow());
}

// --- tickets

int ArenaService::GetTicketCount() const
{
    return Service<IInventoryController>().GetItemsCountByID(m_Settings->Ticket.Sid);
}

bool ArenaService::HasTicket() const
{
    return Service<IInventoryController>().HasEnoughItems({m_Settings->Ticket});
}

int ArenaService::GetCurrentCapacity() const
{
    const auto* vip = Service<IVipSystemService>().GetEffect<IArenaCapacitySetting>();
    return m_Settings->BaseTicketCapacity + (vip ? vip->GetAdditionalCapacity() : 0);
}

eng::DateTime ArenaService::GetNextGenerationTime() const
{
    const eng::DateTime last = m_Data->m_LastGeneratedTicketTime;
    const bool hasRoom = GetTicketCount() < GetCurrentCapacity(); // some may have been bought just now
    return hasRoom && last != eng::DateTime() ? last + m_Settings->ArenaTicketRechargeTime : eng::DateTime();
}

void ArenaService::CheckTicketGeneration(eng::DateTime now)
{
    eng::DateTime& last = m_Data->m_LastGeneratedTicketTime;
    const int missing = GetCurrentCapacity() - GetTicketCount();
    const eng::TimeSpan recharge = m_Settings->ArenaTicketRechargeTime;
    if (missing <= 0 || recharge.ticks() <= 0) {
        if (std::exchange(last, {}) != eng::DateTime())
            m_Data->Save();
        return;
    }
    if (last == eng::DateTime() || last > now) {
        last = now; // there is room since just now, or a clock had run ahead
        m_Data->Save();
        return;
    }
    const int64_t due = (now - last).ticks() / recharge.ticks();
    if (due <= 0)
        return;
    last = due >= missing ? eng::DateTime() : last + eng::TimeSpan(due * recharge.ticks());
    m_Data->Save();
    const int count = static_cast<int>(std::min<int64_t>(due, missing));
    Service<IInventoryController>().ClaimReward({{m_Settings->Ticket.Sid, count}}, TicketSource);
    Changed.tell();
}

void ArenaService::FillTickets()
{
    if (const int missing = GetCurrentCapacity() - GetTicketCount(); missing > 0)
        Service<IInventoryController>().ClaimReward({{m_Settings->Ticket.Sid, missing}}, TicketSource);
}

/// A new season begins with all tickets.
void ArenaService::OnSeasonBegan()
{
    if (IsUnlocked())
        FillTickets();
    Changed.tell();
}

// --- news

ItemList ArenaService::OpenPromotionChests(
    const std::vector<ChestSettingId>& chests, const InventorySource& source)
{
    RewardInfo contents;
    for (const ChestSettingId& chest : chests)
        contents.AddMerge(Service<ChestService>().CollectReward(chest, ChestService::Nested::Open, source));
    return contents.Rewards;
}

void ArenaService::AddPromotion(const ItemList& chestContents)
{
    m_Data->IsPromoted = true; // perhaps for the second time
    m_Data->PromotionRank = Service<LeaguesService>().GetPlace().Rank;
    std::ranges::copy(chestContents, std::back_inserter(m_Data->PromotionRewards));
    MergeStackableItems(m_Data->PromotionRewards);
    m_Data->Save();
}

bool ArenaService::HasNews(ArenaNews kind) const
{
    if (!IsUnlocked())
        return false;
    const LeaguesUserData& leagues = Service<LeaguesService>().Data();
    const LeaderboardUserData& board
        = Service<LeaderboardsService>().GetBoard(m_Settings->m_LeaderboardSettingId);
    const std::pair<ArenaNews, bool> news[] = {
        {ArenaNews::Promotion, m_Data->IsPromoted},
        {ArenaNews::DayEnd, !m_Data->LateRewards.empty()},
        {ArenaNews::SeasonEnd, leagues.LastSeason.Season > 0},
        {ArenaNews::BoardEnd, board.LastResult.PlayerPlace > 0},
        {ArenaNews::SeasonStart, leagues.IsNewSeason},
    };
    return std::ranges::any_of(news,
        [kind](const auto& each) { return each.second && (kind == ArenaNews::Any || kind == each.first); });
}

std::optional<ArenaNewsData> ArenaService::TakeNews(ArenaNews kind)
{
    static constexpr std::pair<ArenaNews, std::optional<ArenaNewsData> (ArenaService::*)()> order[] = {
        {ArenaNews::Promotion, &ArenaService::TakePromotion},
        {ArenaNews::DayEnd, &ArenaService::TakeLateRewards},
        {ArenaNews::SeasonEnd, &ArenaService::TakeSeasonResult},
        {ArenaNews::BoardEnd, &ArenaService::TakeRanking},
        {ArenaNews::SeasonStart, &ArenaService::TakeNewSeason},
    };
    for (const auto& [each, take] : order)
        if (kind == ArenaNews::Any || kind == each)
            if (std::optional<ArenaNewsData> news = (this->*take)())
                return news;
    return {};
}

std::optional<ArenaNewsData> ArenaService::TakePromotion()
{
    if (!std::exchange(m_Data->IsPromoted, false))
        return {};
    const auto& leagues = Service<LeaguesService>();
    const int rank = std::exchange(m_Data->PromotionRank, -1); // its season may be over
    const LeagueSetting::Place place = rank >= 0 ? leagues.Ladder().GetPlaceOfRank(rank) : leagues.GetPlace();
    ArenaNewsData news;
    news.Title = Text("ARENA_WON");
    news.Text = Text("ARENA_PROMOTED", place.GetName());
    news.Picture = place.League->Icon;
    news.Rewards = std::exchange(m_Data->PromotionRewards, {});
    m_Data->Save();
    Service<IAnalyticGameService>().ArenaLeaguePromotion(place.Rank);
    return news;
}

std::optional<ArenaNewsData> ArenaService::TakeLateRewards()
{
    if (m_Data->LateRewards.empty())
        return {};
    ArenaNewsData news;
    news.Title = Text("ARENA_DAY_OVER");
    news.Text = Text("ARENA_DAY_REWARDS");
    news.Picture = eng::AssetAddress("icons/arena");
    news.Rewards = std::exchange(m_Data->LateRewards, {});
    m_Data->Save();
    return news;
}

std::optional<ArenaNewsData> ArenaService::TakeSeasonResult()
{
    auto& leagues = Service<LeaguesService>();
    const SeasonResult season = leagues.Data().LastSeason;
    if (season.Season <= 0)
        return {};
    const LeagueSetting::Place place = leagues.Ladder().GetPlaceOfRank(season.Rank);
    ArenaNewsData news;
    news.Title = Text("ARENA_SEASON_OVER", season.Season);
    news.Text = Text("ARENA_SEASON_PLACE", place.GetName(), season.Score);
    news.Picture = place.League->Icon;
    news.Rewards = season.Rewards;
    leagues.MarkResultSeen();
    Service<IAnalyticGameService>().ArenaSeasonEnd(
        season.Season, season.Rank, season.Wins, season.Battles - season.Wins);
    return news;
}

std::optional<ArenaNewsData> ArenaService::TakeRanking()
{
    const LeaderboardSettingId& board = m_Settings->m_LeaderboardSettingId;
    auto& boards = Service<LeaderboardsService>();
    const LeaderboardResult result = boards.GetBoard(board).LastResult;
    if (result.PlayerPlace <= 0)
        return {};
    ArenaNewsData news;
    news.Title = Text("ARENA_BOARD_OVER");
    news.Text = Text(
        "ARENA_BOARD_PLACE", result.PlayerPlace, board->Opponents.OpponentCount + 1, result.PlayerScore);
    if (result.PlayerPlace > 1)
        news.Text += "\n" + Text("ARENA_BOARD_WINNER", result.WinnerName, result.WinnerScore);
    news.Picture = eng::AssetAddress("icons/ranking");
    if (result.WinnerIcon.IsValid() && result.WinnerFrame.IsValid()) {
        news.Picture = result.WinnerIcon->ItemIcon();
        news.Frame = result.WinnerFrame->ItemIcon();
    }
    news.Rewards = result.Rewards;
    boards.MarkSeen(board);
    Service<IAnalyticGameService>().ArenaLeaderboardEnd(
        Service<LeaguesService>().GetPlace().Rank, result.PlayerPlace, result.PlayerScore);
    return news;
}

std::optional<ArenaNewsData> ArenaService::TakeNewSeason()
{
    auto& leagues = Service<LeaguesService>();
    if (!leagues.Data().IsNewSeason)
        return {};
    ArenaNewsData news;
    news.Title = Text("ARENA_SEASON_NEW", leagues.GetSeason());
    news.Text = Text("ARENA_SEASON_START", leagues.GetPlace().GetName());
    news.Picture = leagues.GetPlace().League->Icon;
    news.Until = leagues.GetSeasonEnd();
    leagues.MarkSeasonSeen();
    return news;
}

// --- the day

void ArenaService::BattleBegins()
{
    CheckTicketGeneration(Service<ITimeService>().UtcNow());
}

void ArenaService::CountBattle()
{
    ++m_Data->DailyPlayedCount;
    m_Data->Save();
    Changed.tell();
}

bool ArenaService::IsEarned(size_t reward) const
{
    return reward < m_Settings->WinCountRewards.size()
        && m_Data->DailyPlayedCount >= m_Settings->WinCountRewards[reward].WinCount;
}

bool ArenaService::CanClaim(size_t reward) const
{
    return m_Data->ClaimedRewards.CanClaim(reward, IsEarned(reward));
}

std::optional<RewardInfo> ArenaService::ClaimBigReward(size_t reward)
{
    if (!m_Data->ClaimedRewards.Claim(reward, IsEarned(reward)))
        return {};
    m_Data->Save();
    RewardInfo info = Service<IInventoryController>().ClaimReward(
        {m_Settings->WinCountRewards[reward].Reward}, DailySource);
    Changed.tell();
    return info;
}

/// What was earned and not taken is the player's all the same.
void ArenaService::EndDay(eng::DateTime nextEnd)
{
    const std::vector<WinCountReward>& rewards = m_Settings->WinCountRewards;
    ItemList late;
    m_Data->ClaimedRewards.ClaimAll(
        rewards.size(), [this](size_t i) { return IsEarned(i); },
        [&](size_t i) { late.push_back(rewards[i].Reward); });
    if (!late.empty())
        std::ranges::copy(Service<IInventoryController>().ClaimReward(late, DailySource).Rewards,
            std::back_inserter(m_Data->LateRewards));
    MergeStackableItems(m_Data->LateRewards);
    m_Data->DailyPlayedCount = 0;
    m_Data->ClaimedRewards = {};
    m_Data->m_DailyEndTime = nextEnd;
    m_Data->Save();
    Changed.tell();
}

} // namespace Corvane
