#pragma once

#include "castle/hub/StageRewardWidget.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Group.h"

namespace Corvane {

/// A stage with its act, its name and its chests.
class StoryStageWidget final : public eng::Component {
    DESCRIBED(StoryStageWidget, eng::Component)
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_StageNumber);
    FIELD(eng::Handle<eng::Group>, m_BossStageGroup); // pales while the stage is locked
    FIELD(eng::Handle<eng::Object>, m_HardGroup); // marks the hard difficulty
    FIELD(std::vector<eng::Handle<StageRewardWidget>>, m_Rewards); // those of the other difficulty hide
    FIELD(eng::Handle<GuiButton>, m_StageInfoButton);

public:
    static constexpr float LockedBossAlpha = 0.25f;

    void SetData(IContext& context, const StageSettingId& stage);
    /// The chests that the last run has unlocked appear one after the other.
    eng::Task<> AnimateRewards();

private:
    void OpenStageInfoScreen();

    IContext* m_Context = nullptr;
    StageSettingId m_Stage;
};

} // namespace Corvane
