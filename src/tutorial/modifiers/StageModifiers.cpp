/*
 * Scrolls the list of stages on the top screen to one stage and waits until it has arrived. The
 * base class does the finding, unfolding, scrolling and waiting; the classes derived from it only
 * choose the stage.
 */
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "engine/tasks/Wait.h"
#include "tutorial/TutorialDataModifier.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

// Bring a stage into the middle of the hub's list or of the map. Nothing happens on other screens.
namespace Corvane {

class StageModifier : public TutorialDataModifier {
    DESCRIBED(StageModifier, TutorialDataModifier)

    /// None: the list stays where it is.
    virtual StageSettingId GetStage(const IContextProvider& scenes) const = 0;

    eng::Task<> Process(const IContextProvider& scenes) const final
    {
        const ScreenView* screen = InScene<ISceneryService>(scenes).GetTopScreen();
        // Without a top screen or such a list the handle is empty, and Process() ends below
        // without a change.
        const eng::Handle<StoryActScrollViewWidget> list
            = screen ? screen->object().below<StoryActScrollViewWidget>() : nullptr;
        // Asked even when there is no list, so an override can't count on one being shown.
        const StageSettingId stage = GetStage(scenes);
        if (!list || stage.IsEmpty())
            co_return;
        // Unfolded first, so that the stage has its place in the list before the scrolling aims at
        // it.
        list->Unfold(stage);
        list->ScrollTo(stage.GetGuid());
        // The handle is checked again on each poll: if the list goes away while it scrolls, the
        // wait ends instead of using it.
        co_await eng::until([list] { return !list || !list->IsScrolling(); });
    }
};

class ScrollToFirstStage final : public StageModifier {
    DESCRIBED(ScrollToFirstStage, StageModifier)
    StageSettingId GetStage(const IContextProvider& scenes) const override
    {
        // Needs a castle with at least one stage, as front() has no answer for an empty list.
        return InScene<CastleService>(scenes).GetMainCastleId()->Stages.front();
    }
};

class ScrollToLastStage final : public StageModifier {
    DESCRIBED(ScrollToLastStage, StageModifier)
    StageSettingId GetStage(const IContextProvider& scenes) const override
    {
        const auto& castle = InScene<CastleService>(scenes);
        return castle.GetLastUnlockedStageId(castle.GetMainCastleId(), castle.GetSelectedDifficulty());
    }
};

class ScrollToStageIndex final : public StageModifier {
    DESCRIBED(ScrollToStageIndex, StageModifier)
    FIELD(int, m_Index) = 0; // from the first one on
    StageSettingId GetStage(const IContextProvider& scenes) const override
    {
        // Counts from 0, so 2 is the third stage. An index past the end throws, and so does a
        // negative one, which the cast turns into a huge number.
        return InScene<CastleService>(scenes).GetMainCastleId()->Stages.at(static_cast<size_t>(m_Index));
    }
};

/// To a stage whose chest waits.
class ScrollToUnclaimedReward final : public StageModifier {
    DESCRIBED(ScrollToUnclaimedReward, StageModifier)
    StageSettingId GetStage(const IContextProvider& scenes) const override
    {
        const std::optional<StageChest> chest = InScene<StageRewards>(scenes).FindUncollectedReward(
            InScene<CastleService>(scenes).GetSelectedDifficulty());
        // Without a waiting chest the empty id makes Process() leave the list alone.
        return chest ? chest->Stage : StageSettingId();
    }
};

} // namespace Corvane
