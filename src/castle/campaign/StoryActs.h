#pragma once

#include "castle/campaign/StoryActSetting.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"

#include <map>

namespace Corvane {

struct StageWin;

/// The chapters of the campaign: which are open, and how many of their stars the player has.
class StoryActs final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;

    const std::vector<StoryActSettingId>& GetActs(StageDifficulty difficulty) const; // in their order
    const StoryActSettingCollection& Sceneries() const; // in which acts are shown
    StageDifficulty DifficultyOf(const StoryActSettingId& act) const;
    StoryActSettingId GetActFromStage(
        const StageSettingId& stage, StageDifficulty difficulty) const; // or none

    bool IsStoryActUnlocked(
        const StoryActSettingId& act) const; // an act whose condition holds stays open for good
    StoryActSettingId GetHighestUnlockedAct(
        StageDifficulty difficulty) const; // the first one when none is open
    StageSettingId GetHighestAvailableStage(
        const StoryActSettingId& act) const; // the first when none is open
    StageSettingId GetNewestStage(StageDifficulty difficulty) const; // the last one that can be played
    std::string GetHardStageCondition(const StageSettingId& stage) const;
    bool HasOpenedAtStart() const { return m_HasOpenedAtStart; } // one that came with an update
    eng::Notice<> Opened; // an act, by a victory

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
        int Unlocked = 0; // when they were last counted
    };
    int CountUnlocked(const Acts& acts) const;
    void MigrateToActs(StageDifficulty difficulty, const std::vector<StoryActSettingId>& newActs);
    void KeepHardStagesOpen();
    void OnWon(const StageWin& win);

    std::map<StageDifficulty, Acts> m_Acts; // of both difficulties
    bool m_HasOpenedAtStart = false;
};

} // namespace Corvane
