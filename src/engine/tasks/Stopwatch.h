#pragma once

#include "engine/tasks/Time.h"

namespace eng {

/// How long somebody has been waited for. A machine that sleeps gives nobody time to answer: when it's awake
/// again, the waiting begins anew.
class Stopwatch {
public:
    static constexpr double LongestHitch = 3; // seconds: a longer frame was sleep

    double seconds() // real ones; ask each frame
    {
        const double now = sinceStart();
        if (now > m_last + LongestHitch)
            m_start = now;
        m_last = now;
        return now - m_start;
    }

private:
    double m_start = sinceStart(), m_last = m_start;
};

} // namespace eng
