#pragma once

#include "abilities/loot/TakeShare.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/IRunHost.h"
#include "events/arena/ArenaSettings.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "events/leagues/LeagueSetting.h"

namespace Corvane {

struct MatchRequest;

/// What an arena battle was worth, for the screen after it.
struct ArenaGameFinishData final : Locatable {
    int TrophiesGained = 0;
    int Score = 0; // with them
};

/// Nothing of an arena event is saved with it: trophies, tickets and boards outlast it.
struct ArenaEventData {
    DESCRIBED(ArenaEventData)
};

/// One kind of arena battles: a ticket each, against enemies that grow with the player's league.
class ArenaEventBehaviour final : public EventBehaviour<ArenaEventSetting, ArenaEventData>, public IRunHost {
public:
    bool CanPlay() const; // has a ticket
    const std::vector<ElementSettingId>& GetPossibleElements() const; // of this week; none: all
    int GetWinTrophies() const;
    RewardPreview GetWinRewardsPreview() const;

    MatchRequest GetRequest(); // of the next battle

    // --- IRunHost
    void Prepare(MatchData& match) override;
    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override;
    RollSession GetCards(const MatchData& match) const override;
    void BattleStarts(const MatchData& match) override;
    void WaveStarts(const MatchData&, int waveNumber) override { m_Wave = waveNumber; }
    float GetTimeLimit(int waveNumber) const override;
    int GetTrophies(const MatchData&) const override { return GetWinTrophies(); }
    SceneryData Finish(const MatchData& match) override;
    std::string GetTitle(const MatchData& match) const override;
    std::string GetPlace(const MatchData& match) const override;
    RewardPreview GetLoot(const MatchData&, float completion) const override
    {
        return TakeShare(GetWinRewardsPreview(), completion);
    }
    ItemList GetDoubled(const RewardInfo& reward) const override;
    RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) override;

private:
    eng::Task<> OnPlayClick() override;
    EventNews GetNews() const override;
    const ArenaRankSetting& GetRank() const;
    LeagueSetting::Place GetLeaguePlace() const;

    int m_Wave = 0; // of the battle, from 1
};

} // namespace Corvane
