#pragma once

#include "battle/run/BetweenRuns.h"
#include "castle/campaign/StoryActSetting.h"
#include "engine/objects/Callback.h"

#include <map>

namespace Corvane {

struct StageWin;

/// The chapters of the campaign: which are open, and how many of their stars the player has. One opens with
/// the victory that its condition asks for, or between two runs, and stays open for good.
class StoryActs final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    const std::vector<StoryActSettingId>& GetActs(StageDifficulty difficulty) const; // in their order
    const StoryActSettingCollection& Sceneries() const; // in which acts are shown
    StageDifficulty DifficultyOf(const StoryActSettingId& act) const;
    StageSettingId GetLastStage(StageDifficulty difficulty) const; // announced acts have none
    StoryActSettingId GetActFromStage(
        const StageSettingId& stage, StageDifficulty difficulty) const; // or none

    bool IsStoryActUnlocked(const StoryActSettingId& act) const;
    StoryActSettingId GetHighestUnlockedAct(
        StageDifficulty difficulty) const; // the first one when none is open
    StageSettingId GetHighestAvailableStage(
        const StoryActSettingId& act) const; // the first when none is open
    StageSettingId GetNewestStage(StageDifficulty difficulty) const; // the last one that can be played
    std::string GetHardStageCondition(const StageSettingId& stage) const;
    std::string GetConditionText(const StoryActSettingId& act) const; // what is missing to open it
    eng::Notice<> Opened; // one more than the first, of the selected difficulty

    // --- stars: collected and possible ones, at the difficulty of the act
    eng::Int2 GetStarsFromAct(const StoryActSettingId& act) const;
    eng::Int2 GetStarsFromAct(const std::vector<StoryActSettingId>& acts) const;
    bool CollectedAllStarsFromAct(const StoryActSettingId& act) const;
    bool IsActRewardClaimed(const StoryActSettingId& act) const;
    bool CanCollectActReward(const StoryActSettingId& act) const;
    StoryActSettingId FindActWithReward(StageDifficulty difficulty) const; // that can be collected, or none

    void OpenStoryActBook(const StoryActSettingId& act) const;

private:
    struct Acts {
        const StoryActSettingCollection* Settings = nullptr; // none: this difficulty has no acts
        std::vector<StoryActSettingId> Ids;
    };
    void BeginBetweenRuns() override;
    void UpdateBetweenRuns() override;
    bool OpenActs(StageDifficulty difficulty); // true: there is one more than the first
    void MigrateToActs(StageDifficulty difficulty, const std::vector<StoryActSettingId>& newActs);
    void KeepHardStagesOpen();
    void OnWon(const StageWin& win);

    std::map<StageDifficulty, Acts> m_Acts; // of both difficulties
    std::vector<StoryActSettingId> m_NewActs; // normal ones that came with an update
    bool m_IsLedOn = false; // to the newest act, when the game starts
};

} // namespace Corvane
