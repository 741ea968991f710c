#pragma once

#include "engine/types/Single.h"

#include <cstdint>

namespace eng {

enum class Clock {
    Game, // stands while the time scale is 0
    Real,
};

/// All clocks of the program. They follow the steps that the engine is fed; nothing else reads the system's.
class Time : public Single<Time> {
public:
    /// `utcTicks`: the date at the start, in 100 ns since the year 1.
    explicit Time(int64_t utcTicks)
        : m_startTicks(utcTicks)
    {
    }

    void advance(double step);

    float frameTime() const { return m_frameTime; } // scaled; a hitch counts as 1/3 s at most
    float realFrameTime() const { return m_realFrameTime; }
    double gameTime() const { return m_gameTime; } // the sum of the scaled frame times
    double sinceStart() const { return m_sinceStart; } // exact, runs on in pauses
    double seconds(Clock clock) const { return clock == Clock::Game ? m_gameTime : m_sinceStart; }
    int64_t frame() const { return m_frame; }
    int64_t utcTicks() const;

    float scale() const { return m_nextScale; }
    void setScale(float scale); // 0 or more; holds from the next frame on

private:
    int64_t m_startTicks;
    double m_gameTime = 0, m_sinceStart = 0;
    float m_frameTime = 0, m_realFrameTime = 0;
    float m_nextScale = 1;
    int64_t m_frame = 0;
};

inline float frameTime()
{
    return Time::current().frameTime();
}
inline float realFrameTime()
{
    return Time::current().realFrameTime();
}
inline float frameTime(Clock clock)
{
    return clock == Clock::Game ? frameTime() : realFrameTime();
}
inline double gameTime()
{
    return Time::current().gameTime();
}
inline double sinceStart()
{
    return Time::current().sinceStart();
}

} // namespace eng
