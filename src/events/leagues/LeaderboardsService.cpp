#include "events/leagues/LeaderboardsService.h"

#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "quests/profile/IUserProfileService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<LeaderboardsService> Registered;

} // namespace

void LeaderboardsService::OnStart(IContext& context)
{
    m_Data = &UserData<LeaderboardsUserData>();
    const auto ids = Settings<LeaderboardsSettingCollection>().GetAllSettingIds();
    std::vector<LeaderboardUserData>& boards = m_Data->LeaderboardUserDataList;
    for (const LeaderboardSettingId& id : ids)
        if (std::ranges::find(boards, id, &LeaderboardUserData::m_LeaderboardId) == boards.end())
            boards.emplace_back().m_LeaderboardId = id;
    for (const LeaderboardSettingId& id : ids) // the list of boards stays as it is from now on
        m_Races.push_back({id, std::make_unique<Opponents>(context, *id.GetSettings(), Find(id))});
}

LeaderboardUserData& LeaderboardsService::Find(const LeaderboardSettingId& id) const
{
    std::vector<LeaderboardUserData>& boards = m_Data->LeaderboardUserDataList;
    const auto found = std::ranges::find(boards, id, &LeaderboardUserData::m_LeaderboardId);
    if (found == boards.end())
        throw eng::Error(eng::ErrorKind::Argument, "there is no board " + id.ToString());
    return *found;
}

const LeaderboardUserData& LeaderboardsService::GetBoard(const LeaderboardSettingId& id) const
{
    return Find(id);
}

void LeaderboardsService::AddBattle(const LeaderboardSettingId& id, bool isWon, int trophies)
{
    LeaderboardUserData& board = Find(id);
    board.m_PlayerScore += trophies;
    if (isWon)
        board.m_TrophiesPerWin = trophies;
    board.WinCount += isWon;
    board.LevelIndex += isWon;
    Advance(*std::ranges::find(m_Races, id, &Race::Id), Service<ITimeService>().UtcNow()); // they fought, too
    m_Data->Save();
}

// --- the race

/// What an opponent has won depends on where he stood before.
void LeaderboardsService::Advance(const Race& race, eng::DateTime utc) const
{
    if (!race.Opponents->Update(utc))
        return;
    const std::vector<LeagueParticipantData> all = GetStandings(race.Id);
    for (size_t i = 0; i < all.size(); ++i)
        if (!all[i].IsPlayer())
            race.Opponents->All()[static_cast<size_t>(all[i].Index)].LastPosition = static_cast<int>(i) + 1;
    m_Data->MarkAsDirty();
}

std::vector<LeagueParticipantData> LeaderboardsService::GetStandings(const LeaderboardSettingId& id) const
{
    const std::vector<LeagueParticipantData>& opponents
        = std::ranges::find(m_Races, id, &Race::Id)->Opponents->All();
    const auto& profile = Service<IUserProfileService>();
    std::vector<LeagueParticipantData> all;
    LeagueParticipantData& player = all.emplace_back();
    player.Name = profile.GetPlayerName();
    player.Icon = profile.GetLook()[ProfilePart::Icon];
    player.Frame = profile.GetLook()[ProfilePart::AvatarFrame];
    player.Score = Find(id).m_PlayerScore;
    all.insert(all.end(), opponents.begin(), opponents.end());
    std::ranges::sort(all, {}, [](const LeagueParticipantData& each) {
        return std::pair(-each.Score, each.Index); // the player wins ties
    });
    const std::vector<int>& seen = Find(id).m_SeenPlaces;
    for (LeagueParticipantData& each : all)
        if (const auto index = static_cast<size_t>(each.Index + 1); index < seen.size())
            each.SeenPlace = seen[index];
    return all;
}

void LeaderboardsService::MarkPlacesSeen(
    const LeaderboardSettingId& id, const std::vector<LeagueParticipantData>& standings)
{
    std::vector<int>& places = Find(id).m_SeenPlaces;
    places.resize(standings.size());
    for (size_t i = 0; i < standings.size(); ++i)
        places[static_cast<size_t>(standings[i].Index + 1)] = static_cast<int>(i) + 1;
    m_Data->MarkAsDirty();
}

void LeaderboardsService::UpdateBetweenRuns()
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    for (Race& race : m_Races) {
        LeaderboardUserData& board = Find(race.Id);
        const eng::DateTime latest = std::max(now, race.Id->Periods.First); // the first one may be to come
        const bool ranAhead = board.m_LeaderboardStartTime > latest; // the clock, when it began
        if (ranAhead || !race.Id->Periods.Follow(board.m_LeaderboardEndTime, now))
            End(race);
        else
            Advance(race, now);
    }
}

/// Who has won nothing is neither paid nor told.
void LeaderboardsService::End(Race& race)
{
    LeaderboardUserData& board = Find(race.Id);
    const LeaderboardSetting& setting = *race.Id.GetSettings();
    if (board.m_PlayerScore > 0) {
        Advance(race, board.m_LeaderboardEndTime);
        const std::vector<LeagueParticipantData> all = GetStandings(race.Id);
        const auto player = std::ranges::find_if(all, &LeagueParticipantData::IsPlayer);
        LeaderboardResult& result = board.LastResult;
        result.PlayerPlace = static_cast<int>(player - all.begin()) + 1;
        result.PlayerScore = player->Score;
        result.WinnerName = all.front().Name;
        result.WinnerIcon = all.front().Icon;
        result.WinnerFrame = all.front().Frame;
        result.WinnerScore = all.front().Score;
        result.Rewards = setting.GetRewards(result.PlayerPlace);
        Service<IInventoryController>().ClaimReward(result.Rewards, setting.m_InventorySource);
    }
    const RepeatingPeriod::Span period = setting.Periods.At(Service<ITimeService>().UtcNow());
    board.m_Seed = static_cast<uint32_t>(eng::sharedRandom().bits());
    board.m_LeaderboardStartTime = period.Start;
    board.m_LeaderboardEndTime = period.End;
    board.m_LastUpdateTimes.clear();
    board.m_OpponentScores.clear();
    board.m_SeenPlaces.clear();
    board.m_PlayerScore = board.WinCount = 0;
    ++board.LevelIndex;
    race.Opponents = std::make_unique<Opponents>(Context(), setting, board);
    m_Data->Save();
    PeriodBegan.tell();
}

void LeaderboardsService::MarkSeen(const LeaderboardSettingId& id)
{
    Find(id).LastResult = {};
    m_Data->Save();
}

} // namespace Corvane
