#include "castle/hub/StoryActScrollViewWidget.h"
#include "castle/hub/StoryStageWidget.h"
#include "tutorial/references/TutorialButtonReference.h"

namespace Corvane {

/// A chest of the stage that rests in the middle of the hub's list.
class SelectedStageRewardTutorialReference final : public TutorialButtonReference {
    DESCRIBED(SelectedStageRewardTutorialReference, TutorialButtonReference)
    FIELD(StageClearRewardType, m_RewardType) = StageClearRewardType::First;
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_StoryActScrollView);

    GuiButton* GetButton() const override
    {
        const StoryStageWidget* stage = m_StoryActScrollView->SelectedStage();
        const StageRewardWidget* reward = stage ? stage->Reward(m_RewardType) : nullptr;
        return reward ? &reward->Button() : nullptr;
    }
};

} // namespace Corvane
