#pragma once

#include "castle/campaign/StoryActSetting.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"

#include <map>
#include <unordered_set>

namespace Corvane {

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

/// The map of the selected difficulty as a list: which acts are folded, and where the player has left it.
/// Until the game is closed.
class CampaignList final : public IActivate, public UsesContext {
public:
    void Activate() override;

    std::vector<StoryActPair> GetStoryActPair() const;
    int GetStageScrollIndex(const eng::Guid& actOrStage) const; // its place there; 0 when it isn't
    bool IsStoryActShown(const StoryActSettingId& act) const; // folded into one panel
    void SetStoryActShown(const StoryActSettingId& act, bool folded);
    bool CanCollapseAct(const StoryActSettingId& act) const;

    int GetLastScrollIndex() const { return Current().ScrollIndex; } // -1: nowhere yet
    void SetScrollInitialized(int index) { Current().ScrollIndex = index; }
    /// The stage that rested in the hub when it was left; empty: a folded act did.
    const StageSettingId& GetChosenStage() const { return Current().ChosenStage; }
    void SetChosenStage(const StageSettingId& stage) { Current().ChosenStage = stage; }
    /// Where a look at the lands has led, without the player choosing that stage.
    const StageSettingId& GetSeenStage() const { return Current().SeenStage; }
    void SetSeenStage(const StageSettingId& stage) { Current().SeenStage = stage; }

private:
    struct View {
        std::unordered_set<StoryActSettingId> Unfolded;
        int ScrollIndex = -1;
        StageSettingId ChosenStage, SeenStage;
    };
    View& Current() { return m_Views.at(Selected()); }
    const View& Current() const { return m_Views.at(Selected()); }
    StageDifficulty Selected() const;

    std::map<StageDifficulty, View> m_Views; // of both difficulties
};

} // namespace Corvane
