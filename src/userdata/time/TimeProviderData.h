#pragma once

#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// When the player started the game, how long it was played, and the time zone it goes by.
class TimeProviderData final : public DataModule {
    DESCRIBED(TimeProviderData, DataModule)
    FIELD(eng::TimeSpan, TZO) = eng::TimeSpan::max(); // offset in use; longer than two days: never set
    FIELD(eng::TimeSpan, TZOU) = eng::TimeSpan::max(); // a new one that waits to be seen again
    FIELD(eng::TimeSpan, m_InGameTime);
    FIELD(eng::DateTime, m_FirstAppStart);
    FIELD(eng::DateTime, m_LastAppStart);
    FIELD(eng::DateTime, m_CurrentAppStart);
    FIELD(eng::DateTime, LKST); // last known server time
    FIELD(eng::Int2, m_D1) { 0 }; // starts that saw the new offset; 1 once the first start is set

public:
    SavedSlot Slot() const override { return {"Time", 1}; }

    eng::TimeSpan GetInGameTime() const { return m_InGameTime; }
    void AddInGameTime(eng::TimeSpan span);
    bool HasFirstStartTime() const { return m_D1.y > 0; }
    eng::DateTime GetFirstStartTime() const { return m_FirstAppStart; }
    eng::DateTime GetCurrentStartTime() const { return m_CurrentAppStart; }
    void Login(eng::DateTime now); // one more start of the game

    std::optional<eng::DateTime> LastKnownServerTime() const;
    void SetLastKnownServerTime(eng::DateTime time);

    eng::TimeSpan GetTimeZoneOffset() const { return TZO; }
    /// Once a start. A new offset is taken over only after eleven starts in a row have seen it.
    void UpdateTimeZone(eng::TimeSpan deviceOffset);
};

} // namespace Corvane
