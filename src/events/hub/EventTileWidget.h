#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "events/calendar/EventCalendarInfo.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// One event to choose, in the colour of its kind: how long it runs or until it begins, and one fact.
class EventTileWidget final : public ScreenWidget {
    DESCRIBED(EventTileWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Face);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TimerWidget>, m_Timer);
    FIELD(eng::Handle<eng::Object>, m_TimeGroup); // not on locked ones
    FIELD(eng::Handle<TextHandler>, m_Fact);
    FIELD(eng::Handle<eng::Object>, m_LockGroup);
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(eng::Handle<GuiButton>, m_Button);

public:
    void Show(const EventCalendarInfo& event, eng::DateTime now);

private:
    void Open();
    EventCalendarInfo m_Event;
};

} // namespace Corvane
