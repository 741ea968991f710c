#pragma once

#include "castle/campaign/StoryActSetting.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class IContext;

/// Names an act, leads to its story, and folds it.
class StoryActHeaderWidget final : public eng::Component {
    DESCRIBED(StoryActHeaderWidget, eng::Component)
    FIELD(eng::Handle<TextHandler>, m_ActNumber); // with those of its stages
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_ActStars);
    FIELD(eng::Handle<eng::Block>, m_StarBar); // filled by their share
    FIELD(eng::Handle<GuiButton>, m_CollapseActButton); // only shown while it can be folded
    FIELD(eng::Handle<GuiButton>, m_OpenStoryButton);
    FIELD(eng::Handle<eng::Object>, m_RewardNotification); // its reward waits in the story

public:
    void SetListeners(const eng::Callback<>& onOpenStory, const eng::Callback<>& onCollapseAct);
    void SetData(const StoryActSettingId& act, IContext& context);
};

} // namespace Corvane
