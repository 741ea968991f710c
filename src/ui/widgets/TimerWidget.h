#pragma once

#include "engine/data/DateTime.h"
#include "engine/ui/Label.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The time left until an end; nothing once that has passed.
class TimerWidget final : public ScreenWidget {
    DESCRIBED(TimerWidget, ScreenWidget)
    FIELD(bool, m_UseLocalTime) = true; // what the end is given in; otherwise UTC
    FIELD(eng::Handle<eng::Label>, m_TimeText);
    FIELD(bool, m_UseLocalizedFormat) = false;
    FIELD(LocalizedTermId, m_TimeFormatTermId); // "{0}" is the time

public:
    void SetEndTime(eng::DateTime endTime);
    bool IsRunning() const { return m_Running; }

private:
    void OnUpdate(float time, bool isTopScreen) override;
    void Refresh();

    eng::DateTime m_EndTime;
    bool m_Running = false;
};

} // namespace Corvane
