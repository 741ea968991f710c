#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/StageStars.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Image.h"
#include "settings/GuidReference.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class IContext;

/// One star of a stage and the chest that comes with it: an empty place, then a chest to open, then
/// the star. Until it can be opened, a tap tells what can be in it.
class StageRewardWidget final : public eng::Component {
    DESCRIBED(StageRewardWidget, eng::Component)
    FIELD(StageClearRewardType, m_RewardType) = StageClearRewardType::First;
    FIELD(eng::Handle<GuiButton>, m_StageRewardButton);
    FIELD(eng::Handle<eng::Image>, m_ChestImage);
    FIELD(eng::Handle<eng::Object>, m_DefaultStateGroup); // locked
    FIELD(eng::Handle<eng::Object>, m_UnclaimedStateGroup);
    FIELD(eng::Handle<eng::Object>, m_ClaimedStateGroup);
    FIELD(AudioActionSettingsId, m_ChestRewardAudio); // of the chest that appears

public:
    StageClearRewardType Type() const { return m_RewardType; }
    GuiButton& Button() const { return *m_StageRewardButton; }
    void Show(IContext& context, const StageSettingId& stage);
    void SwitchState(StageClearRewardState state); // as if it were so
    eng::Task<> PlayRewardUnlockAnim();

private:
    void OnClick();
    void TellContents();

    IContext* m_Context = nullptr;
    StageSettingId m_Stage;
};

} // namespace Corvane
