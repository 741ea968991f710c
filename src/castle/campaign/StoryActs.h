#pragma once

#include "castle/campaign/StoryActSetting.h"
#include "engine/tasks/Task.h"

#include <map>
#include <unordered_set>

namespace Corvane {

class CastleService;
class ISceneryService;
class StageDataV2;

/// One entry of the campaign's map: a folded act, or a stage of an unfolded one.
struct StoryActPair {
    Corvane::StoryActSettingId StoryActSettingId;
    Corvane::StageSettingId StageSettingId{}; // empty: the whole act
    int FirstIndex = 0, LastIndex = 0; // of a stage: where its act's stages begin and end in the list

    bool IsActShown() const { return StageSettingId.IsEmpty(); }
};

/// For the screens of one act: its id, and the player's answer to a newly unlocked one.
struct StoryActScreenData final : Locatable {
    Corvane::StoryActSettingId StoryActSettingId;
    bool ShowAct = false; // the player wants to go there
};

/// The chapters of the campaign: which are open, and how the map shows them. The current acts are those of
/// the selected difficulty. Part of the castle service.
class StoryActs {
public:
    StoryActs(CastleService& castle, StageDataV2& data, IContext& context);
    void Start(); // conditions of acts ask the castle service for them

    const std::vector<StoryActSettingId>& GetAllCurrentActs() const;
    std::vector<StoryActSettingId> GetAllActs() const; // of both difficulties
    bool IsStoryActUnlocked(const StoryActSettingId& act); // an act whose condition holds stays open for good
    enum class Among { Current, Normal };
    StoryActSettingId GetHighestUnlockedAct(Among among); // the first one when none is open
    StoryActSettingId GetActFromStage(const StageSettingId& stage) const; // a current one, or none
    StageSettingId GetHighestAvailableStage(
        const StoryActSettingId& act) const; // the first when none is open
    StageSettingId GetNewestStage(); // the last one that can be played
    std::string GetHardStageCondition(const StageSettingId& stage) const;

    // --- stars: collected and possible ones, at the difficulty of the act
    eng::Int2 GetStarsFromAct(const StoryActSettingId& act) const;
    eng::Int2 GetStarsFromAct(const std::vector<StoryActSettingId>& acts) const;
    bool CollectedAllStarsFromAct(const StoryActSettingId& act) const;
    bool IsActRewardClaimed(const StoryActSettingId& act) const;
    bool CanCollectActReward(const StoryActSettingId& act) const;

    // --- the map
    std::vector<StoryActPair> GetStoryActPair() const;
    int GetStageScrollIndex(const eng::Guid& actOrStage) const; // its place there; 0 when it isn't
    bool IsStoryActShown(const StoryActSettingId& act) const; // folded into one panel
    void SetStoryActShown(const StoryActSettingId& act, bool folded);
    bool CanCollapseAct(const StoryActSettingId& act) const;
    void SetScrollInitialized(int index) { Current().ScrollIndex = index; }
    bool HasLastScrollIndex() const { return GetLastScrollIndex() != -1; }
    int GetLastScrollIndex() const { return Current().ScrollIndex; } // where the player left it; -1: nowhere

    void OpenStoryActBook(const StoryActSettingId& act) const;
    bool NewActUnlocked() const { return m_ActUnlocked; }
    eng::Task<> ScrollToNewlyUnlockedAct(); // announces it first
    void CheckNewActUnlock(); // after each victory

private:
    struct Acts {
        const StoryActSettingCollection* Settings = nullptr; // none: this difficulty has no acts
        std::vector<StoryActSettingId> Ids;
        std::unordered_set<StoryActSettingId> Unfolded;
        int Unlocked = 0; // when they were last counted
        int ScrollIndex = -1;
    };
    Acts& Current() { return m_Acts[Selected()]; }
    const Acts& Current() const { return m_Acts.at(Selected()); }
    StageDifficulty Selected() const;
    StageDifficulty DifficultyOf(const StoryActSettingId& act) const;
    int CountUnlocked(const Acts& acts);
    void MigrateToActs(StageDifficulty difficulty, const std::vector<StoryActSettingId>& newActs);
    void KeepHardStagesOpen();

    CastleService& m_Castle;
    StageDataV2& m_StageData;
    IContext& m_Context;
    ISceneryService* m_SceneryService;
    std::map<StageDifficulty, Acts> m_Acts; // of both difficulties
    bool m_ActUnlocked = false; // one waits to be announced
    bool m_UnlockedForCompletePlayer = false;
};

} // namespace Corvane
