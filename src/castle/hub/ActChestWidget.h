#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/StageStars.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class IContext;

/// The chests of one kind that wait in all stages of an act. Each tap opens the next one.
class ActChestWidget final : public eng::Component {
    DESCRIBED(ActChestWidget, eng::Component)
    FIELD(StageClearRewardType, m_RewardType) = StageClearRewardType::First;
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_ChestImage);
    FIELD(eng::Handle<TextHandler>, m_Count);

public:
    void Show(IContext& context, const StoryActSettingId& act);

private:
    void OnClick();

    IContext* m_Context = nullptr;
    StoryActSettingId m_Act;
};

} // namespace Corvane
