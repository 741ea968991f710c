#pragma once

#include "castle/hub/StoryActHeaderWidget.h"
#include "castle/hub/StoryActScrollView.h"
#include "core/Lifecycle.h"
#include "engine/ui/Toggle.h"
#include "inventory/IInventoryController.h"
#include "ui/screens/IShowsThings.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

class StoryStageWidget;

/// The player's way through the campaign: a list of its acts and stages, and what can be done with the entry
/// that rests in the middle. The hub and the map show it in their own ways; the place in the list is common
/// to both, and kept until the game is closed.
class StoryActScrollViewWidget final : public ScreenWidget,
                                       public IInitializeWithContext,
                                       public IShowsThings {
    DESCRIBED(StoryActScrollViewWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollView>, m_View);
    FIELD(eng::Handle<GuiButton>, m_PlayButton); // for an open stage
    FIELD(eng::Handle<eng::Object>, m_ReplayGroup); // on it, for a stage that is won
    FIELD(eng::Handle<eng::Object>, m_FirstTimeGroup); // ... for one that isn't; may be missing
    FIELD(eng::Handle<TextHandler>, m_ReplayText); // names the stage that is won; may be missing
    FIELD(eng::Handle<TextHandler>, m_StageCost);
    FIELD(eng::Colour, m_TooExpensive) = eng::rgb(0xFF9B85);
    FIELD(eng::Handle<GuiButton>, m_OpenActButton); // for an open act that is folded
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // for all others, with what opens them
    FIELD(eng::Handle<TextHandler>, m_LockedText);
    FIELD(bool, m_LeadsOn) = false; // always opens on something to do: see LeadOn
    // Each of these may be missing.
    FIELD(eng::Handle<StoryActHeaderWidget>, m_StaticHeader); // of the entry's act
    FIELD(eng::Handle<eng::Toggle>, m_ActNormalToggle); // one group with the other
    FIELD(eng::Handle<eng::Toggle>, m_ActHardToggle);
    FIELD(eng::Handle<GuiButton>, m_ScrollToLastRightButton); // to the newest stage, when it lies behind
    FIELD(eng::Handle<GuiButton>, m_ScrollToLastLeftButton); // ... or before
    FIELD(std::vector<eng::Handle<TextHandler>>, m_LastStageTexts); // on these two: its name

public:
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    void OnBeforeHide(bool stayOnStack, bool isOnTop) override;
    void OnHide(bool stayOnStack, bool isOnTop) override;

    eng::Notice<const std::vector<StoryActPair>&> Filling; // the list, with these
    eng::Notice<> Changed; // another entry rests, or the difficulty is another one
    const StoryActPair& SelectedPair() const;
    int NewestIndex() const; // of the last open stage, or of its folded act
    bool IsScrolling() const { return m_View->isMoving(); } // the buttons of acts do nothing meanwhile

    void Unfold(const StageSettingId& stage); // its act, when the list is filled next
    // By value: these fill the list anew, and callers name what lies in it.
    void ScrollTo(eng::Guid actOrStage);
    void JumpTo(eng::Guid actOrStage);
    eng::Task<> SetFolded(StoryActSettingId act, bool folded); // and rests there
    eng::Task<> ScrollToNext(); // from the stage that was won last
    eng::Task<> ScrollToNextAct();
    eng::Task<eng::Handle<eng::Object>> ShowThing(eng::Guid stage) override;
    /// The chests that the last run has unlocked in this stage.
    eng::Task<> AnimateRewards(StageSettingId stage);

private:
    StageDifficulty Difficulty() const; // the selected one
    StoryStageWidget* SelectedStage() const; // as the list shows it; none where it shows something else
    void UpdateData(); // the list anew
    eng::Task<> Spread(float from, float to); // the stages of the act that folds or unfolds
    int StartIndex() const;
    /// To the stage that was chosen here, after a mere look round the map; to the newest one when nothing is
    /// left to do.
    void LeadOn();
    bool IsOpen(const StoryActPair& entry) const;
    bool HasMoreToDo(const StoryActPair& entry) const; // than to go on
    void OnLanguageChanged();
    void OnUpdatePosition(float position);
    void OnItemSelected(int index);
    void Update(); // all that depends on the entry
    /// What the hub's button begins once the whole campaign is won: the next stage on hard, if one is open.
    StageSettingId GetHardStage() const;
    /// ... or right after a victory: the stage which that has opened, until the list has gone there.
    StageSettingId GetOpenedStage() const;
    void GoToHardStage(const StageSettingId& stage);
    void ShowWhetherWon(const StageSettingId& stage); // on the button that begins it
    void UpdatePlayCost();
    void OnEnergyChanged(const ItemPointer&, ItemChangeStatus, int) { UpdatePlayCost(); }
    void UpdateScrollButtons();

    void SetDifficulty(StageDifficulty difficulty);
    void ChooseDifficulty(StageDifficulty difficulty);
    void OnHardToggle(bool isHard)
    {
        ChooseDifficulty(isHard ? StageDifficulty::Epic : StageDifficulty::Common);
    }
    void OnPlayButton() { eng::detach(Play()); }
    eng::Task<> Play();
    void OnOpenActButton();
    void OnCollapseActButton();
    void OnOpenStoryButton();
    void ScrollToLast();

    IInventoryController* m_Inventory = nullptr;
    eng::Colour m_CostColour; // while the player can pay it
    int m_SelectedIndex = 0;
};

} // namespace Corvane
