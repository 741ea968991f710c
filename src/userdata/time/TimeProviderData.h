#pragma once

#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct StartNumbers {
    DESCRIBED(StartNumbers)
    FIELD(int, SawNewOffset, eng::storedAs("x")) = 0; // so many in a row
    FIELD(int, FirstIsKnown, eng::storedAs("y")) = 0;
};

/// When the player started the game, how long it was played, and the time zone it goes by.
class TimeProviderData final : public DataModule {
    DESCRIBED(TimeProviderData, DataModule)
    FIELD(eng::TimeSpan, m_Offset, eng::storedAs("TZO"))
        = eng::TimeSpan::max(); // longer than two days: never set
    FIELD(eng::TimeSpan, m_NewOffset, eng::storedAs("TZOU")) = eng::TimeSpan::max(); // waits to be seen again
    FIELD(eng::TimeSpan, m_InGameTime);
    FIELD(eng::DateTime, m_FirstAppStart);
    FIELD(eng::DateTime, m_LastAppStart);
    FIELD(eng::DateTime, m_CurrentAppStart);
    FIELD(eng::DateTime, m_LastServerTime, eng::storedAs("LKST"));
    FIELD(StartNumbers, m_Starts, eng::storedAs("m_D1"));

public:
    SavedSlot Slot() const override { return {"Time", 1}; }

    eng::TimeSpan GetInGameTime() const { return m_InGameTime; }
    void AddInGameTime(eng::TimeSpan span);
    bool HasFirstStartTime() const { return m_Starts.FirstIsKnown > 0; }
    eng::DateTime GetFirstStartTime() const { return m_FirstAppStart; }
    void SetFirstStartTime(eng::DateTime time);
    eng::DateTime GetCurrentStartTime() const { return m_CurrentAppStart; }
    void Login(eng::DateTime now); // one more start of the game

    std::optional<eng::DateTime> LastKnownServerTime() const;
    void SetLastKnownServerTime(eng::DateTime time);

    eng::TimeSpan GetTimeZoneOffset() const { return m_Offset; }
    /// Once a start. A new offset is taken over only after eleven starts in a row have seen it.
    void UpdateTimeZone(eng::TimeSpan deviceOffset);
};

} // namespace Corvane
