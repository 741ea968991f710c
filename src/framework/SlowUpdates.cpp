#include "framework/SlowUpdates.h"

#include "core/Lifecycle.h"
#include "engine/base/Log.h"
#include "engine/types/Type.h"

#include <utility>

namespace Corvane {

namespace {

constexpr double Period = 1; // seconds
constexpr size_t SharePerFrame = 5; // a fifth of those who wait

} // namespace

void SlowUpdates::Clear()
{
    m_Services.clear();
    m_Waiting = 0;
}

void SlowUpdates::TickLast(const Tick& tick)
{
    Entry& entry = m_Services[--m_Waiting]; // first: one that fails mustn't hold up the others
    const double passed = m_Now - std::exchange(entry.LastTick, m_Now);
    tick(*entry.Service, static_cast<float>(passed));
}

void SlowUpdates::Advance(float time, const Tick& tick)
{
    m_Now += static_cast<double>(time);
    if (m_Now >= m_NextPeriod) {
        const bool wereSlow = std::exchange(m_AreFramesSlow, m_Waiting > 0);
        if (m_AreFramesSlow && !wereSlow) // a line each second would hide all others
            eng::logWarning("Frames are so slow that " + std::to_string(m_Waiting)
                + " services had to wait a second for their turn, the next "
                + eng::className(*m_Services[m_Waiting - 1].Service));
        while (m_Waiting > 0)
            TickLast(tick);
        m_Waiting = m_Services.size();
        m_NextPeriod = m_Now + Period;
    }
    const size_t count = std::max<size_t>(1, m_Waiting / SharePerFrame);
    for (size_t i = 0; i < count && m_Waiting > 0; ++i)
        TickLast(tick);
}

} // namespace Corvane
