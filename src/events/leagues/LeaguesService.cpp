#include "events/leagues/LeaguesService.h"

#include "events/leagues/LeagueMessages.h"
#include "framework/RegisterService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<LeaguesService> Registered;

} // namespace

void LeaguesService::OnStart(IContext&)
{
    m_Ladder = &Settings<LeagueSetting>();
    m_Data = &UserData<LeaguesUserData>();
    m_Data->BestScore = std::max(m_Data->BestScore, m_Data->PlayerScore); // older saves lack it
}

int LeaguesService::GetSeason() const
{
    return m_Ladder->Seasons.At(Service<ITimeService>().UtcNow()).Index + 1;
}

std::vector<ChestSettingId> LeaguesService::AddTrophies(int trophies)
{
    m_Data->PlayerScore += trophies;
    if (++m_Data->Battles == 1)
        RemindOfSeasonEnd();
    m_Data->Wins += trophies > 0;
    // By trophies: an update may have put tiers between those that he had.
    m_Data->PlayerRank = m_Ladder->GetPlace(m_Data->BestScore).Rank;
    m_Data->BestScore = std::max(m_Data->BestScore, m_Data->PlayerScore);
    std::vector<ChestSettingId> chests;
    for (const int now = GetPlace().Rank; m_Data->PlayerRank < now;) {
        const LeagueTier& tier = *m_Ladder->GetPlaceOfRank(++m_Data->PlayerRank).Tier;
        if (!tier.TierCompleteChest.IsEmpty())
            chests.push_back(tier.TierCompleteChest);
        Messages::Publish(LeagueMessages::LEAGUE_PROMOTION, m_Data->PlayerRank);
    }
    m_Data->MaxRankReached = std::max(m_Data->MaxRankReached, m_Data->PlayerRank);
    m_Data->Save();
    Messages::Publish(LeagueMessages::ARENA_SCORE_CHANGED, trophies);
    return chests;
}

/// Only those who fight in it want to know.
void LeaguesService::RemindOfSeasonEnd() const
{
    CancelReminder();
    if (!m_Ladder->m_SeasonEndNotification.IsEmpty())
        Service<IDeviceNotificationService>().CreateNotification(
            m_Ladder->m_SeasonEndNotification, GetSeasonEnd());
}

void LeaguesService::CancelReminder() const
{
    if (!m_Ladder->m_SeasonEndNotification.IsEmpty())
        Service<IDeviceNotificationService>().CancelNotifications(m_Ladder->m_SeasonEndNotification);
}

void LeaguesService::UpdateBetweenRuns()
{
    if (!m_Ladder->Seasons.Follow(m_Data->LeagueEndTime, Service<ITimeService>().UtcNow()))
        EndSeason();
}

/// It pays for where the player stands, though he may have won his trophies earlier. Who has none and didn't
/// fight is neither paid nor told.
void LeaguesService::EndSeason()
{
    const bool isFirst = m_Data->LeagueEndTime == eng::DateTime();
    const LeagueSetting::Place place = GetPlace();
    if ((GetScore() > 0 || m_Data->Battles > 0) && place.Tier) {
        const eng::DateTime lastDay = m_Data->LeagueEndTime - eng::TimeSpan(1);
        m_Data->LastSeason.Season = m_Ladder->Seasons.At(lastDay).Index + 1;
        m_Data->LastSeason.Score = GetScore();
        m_Data->LastSeason.Rank = place.Rank;
        m_Data->LastSeason.Battles = m_Data->Battles;
        m_Data->LastSeason.Wins = m_Data->Wins;
        m_Data->LastSeason.Rewards = place.Tier->SeasonalRewards;
        Service<IInventoryController>().ClaimReward(place.Tier->SeasonalRewards, m_Ladder->m_InventorySource);
        if (place.League->ScoreNextSeason >= 0)
            m_Data->PlayerScore = place.League->ScoreNextSeason;
    }
    CancelReminder(); // at night it waits for the morning, and the prize is taken
    m_Data->BestScore = m_Data->PlayerScore;
    m_Data->PlayerRank = GetPlace().Rank;
    m_Data->Battles = m_Data->Wins = 0;
    m_Data->LeagueEndTime = m_Ladder->Seasons.At(Service<ITimeService>().UtcNow()).End;
    m_Data->IsNewSeason = !isFirst;
    m_Data->Save();
    SeasonBegan.tell();
}

void LeaguesService::MarkResultSeen()
{
    m_Data->LastSeason = {};
    m_Data->Save();
}

void LeaguesService::MarkSeasonSeen()
{
    m_Data->IsNewSeason = false;
    m_Data->Save();
}

int LeaguesService::TakeSeenRank()
{
    m_Data->MarkAsDirty();
    return std::exchange(m_Data->SeenRank, GetPlace().Rank);
}

} // namespace Corvane
