#pragma once

#include "battle/run/IRunHost.h"
#include "events/empire/EmpireEventUserData.h"
#include "events/empire/EmpireSettings.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"

namespace Corvane {

struct MatchRequest;

/// A place of the empire: its stages are fought one after the other, each for its price, until all are won or
/// the time is over.
class EmpireEventBehaviour final : public EventBehaviour<EmpireEventSetting, EmpireEventUserData>,
                                   public IRunHost {
public:
    int GetPointId() const { return Data().m_PointId; }
    int GetWinCount() const { return std::max(Data().m_Progress, 0); } // also the stage that is next
    bool IsEventFinished() const { return GetWinCount() >= Setting().GetStageCount(); }
    bool IsUnseen() const { return Data().m_Progress == EmpireEventUserData::Unseen; }
    bool IsNew() const { return Data().m_Progress < 0; } // never opened
    void MarkAsSeen(); // on the map
    void MarkAsOpened();
    /// True once, after the last victory: the map takes leave of it. What comes but once ends with that.
    bool TakeLeave();
    bool WasLeft() const { return Data().m_Progress > Setting().GetStageCount(); }
    void WinStages_Debug(int count); // without their rewards

    std::vector<int> GetPowerLevels() const; // of the stages
    struct Spoils {
        ItemList Rewards;
        RewardPreview Previews; // of what chance adds, with all of its kind
    };
    Spoils GetRewardsWithPreviews(int stage) const;

    MatchRequest GetRequest(); // of the next battle, until it is finished

    // --- IRunHost
    void Prepare(MatchData& match) override;
    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override;
    RollSession GetCards(const MatchData& match) const override;
    std::vector<ExtraSpawn> GetExtraEnemies(const MatchData& match) const override;
    void BattleStarts(const MatchData& match) override;
    bool OffersRevive(const MatchData& match) const override;
    SceneryData Finish(const MatchData& match) override;
    std::string GetTitle(const MatchData& match) const override;
    std::string GetPlace(const MatchData& match) const override;
    RewardPreview GetLoot(const MatchData& match, float completion) const override;
    ItemList GetDoubled(const RewardInfo&) const override { return m_Loot; }
    RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) override;

private:
    void OnStart(Run run) override;
    void OnEnded() override;
    eng::Task<> OnPlayClick() override;
    std::string GetFact() const override;
    EventNews GetNews() const override;

    ItemList GetFixedRewards(int stage) const;
    float GetDifficultyMultiplier() const;
    void SetProgress(int progress);
    void ReportEnd() const;

    int m_Stage = 0; // that is fought for, from 0
    ItemList m_Loot; // what chance added to its reward
};

} // namespace Corvane
