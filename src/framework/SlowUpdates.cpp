#include "framework/SlowUpdates.h"

#include "core/Lifecycle.h"
#include "engine/base/Log.h"
#include "engine/types/Type.h"

namespace Corvane {

namespace {

constexpr float Period = 1; // seconds
constexpr size_t SharePerFrame = 5; // a fifth of those who wait

} // namespace

void SlowUpdates::Clear()
{
    m_SlowUpdate.clear();
    m_SlowUpdateToUpdate.clear();
}

void SlowUpdates::TickLast(const Tick& tick)
{
    ISlowUpdate* service = m_SlowUpdateToUpdate.back();
    m_SlowUpdateToUpdate.pop_back(); // first: one that fails mustn't hold up the others
    tick(*service, m_OldTimeToNextSlowUpdate + m_TimeToNextSlowUpdate);
}

void SlowUpdates::Advance(float time, const Tick& tick)
{
    m_SlowUpdateTime -= time;
    m_TimeToNextSlowUpdate += time;
    if (m_SlowUpdateTime <= 0) {
        while (!m_SlowUpdateToUpdate.empty()) {
            eng::logError("Updates are too slow " + std::to_string(m_SlowUpdateToUpdate.size() - 1)
                + " Type: " + eng::className(*m_SlowUpdateToUpdate.back()));
            TickLast(tick);
        }
        m_SlowUpdateToUpdate = m_SlowUpdate;
        m_OldTimeToNextSlowUpdate = m_TimeToNextSlowUpdate;
        m_SlowUpdateTime = Period;
        m_TimeToNextSlowUpdate = 0;
    }
    const size_t count = std::max<size_t>(1, m_SlowUpdateToUpdate.size() / SharePerFrame);
    for (size_t i = 0; i < count && !m_SlowUpdateToUpdate.empty(); ++i)
        TickLast(tick);
}

} // namespace Corvane
