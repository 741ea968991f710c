#pragma once

#include "castle/campaign/StoryActSetting.h"
#include "castle/hub/ActChestWidget.h"

namespace Corvane {

class IContext;

/// An act that is folded into one entry of the map.
class StoryActPanelWidget final : public eng::Component {
    DESCRIBED(StoryActPanelWidget, eng::Component)
    FIELD(eng::Handle<eng::Image>, m_ActImage); // paler until the act opens
    FIELD(eng::Handle<TextHandler>, m_ActNumber);
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_Stars); // collected ones, or what opens it
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(std::vector<eng::Handle<ActChestWidget>>, m_Chests);

public:
    void SetData(const StoryActSettingId& act, IContext& context);
};

} // namespace Corvane
