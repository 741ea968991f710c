#pragma once

#include "castle/hub/StoryActPanelWidget.h"
#include "castle/hub/StoryActScrollView.h"
#include "castle/hub/StoryStageWidget.h"
#include "engine/ui/Group.h"

namespace Corvane {

/// An entry of the hub's strip, as wide as half of the view.
class StoryActScrollViewCell final : public StoryActCell {
    DESCRIBED(StoryActScrollViewCell, StoryActCell)
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<StoryActPanelWidget>, m_StoryActPanelWidget);
    FIELD(eng::Handle<StoryStageWidget>, m_StoryStageWidget);

public:
    StoryStageWidget& Stage() const { return *m_StoryStageWidget; }

private:
    void show(const StoryActPair& entry) override;
    void moveTo(float place) override;

    StoryActPair m_Entry;
};

} // namespace Corvane
