/*
 * Moves all clocks on by the step it's given, the real one in full and the frame times cut to a
 * longest frame.
 */
#include "engine/tasks/Time.h"

#include <algorithm>
#include <string>

namespace eng {

namespace {

constexpr double LongestFrame = 1.0 / 3;
constexpr double TicksPerSecond = 10'000'000;

} // namespace

void Time::advance(double step)
{
    ++m_frame;
    m_sinceStart += step;
    m_realFrameTime = static_cast<float>(std::min(step, LongestFrame));
    m_frameTime = m_realFrameTime * m_nextScale;
    // A step of 2 s at scale 0.5 adds 2 to m_sinceStart but only about 0.167 here.
    m_gameTime += static_cast<double>(m_frameTime);
}

int64_t Time::utcTicks() const
{
    return m_startTicks + static_cast<int64_t>(m_sinceStart * TicksPerSecond);
}

void Time::setScale(float scale)
{
    // Negated so that NaN, which fails every comparison, is refused too.
    if (!(scale >= 0))
        throw Error(ErrorKind::Argument, "a time scale of " + std::to_string(scale));
    m_nextScale = scale;
}

} // namespace eng
