#pragma once

namespace Corvane {

/// When a shot that stays strikes: at once, and then after each interval, until it has struck often enough.
class PulseClock {
public:
    enum class State { GoesOn, Over, OverWithStrike };

    void Begin(int count, float interval) { *this = {count, interval}; }

    /// Calls `strike` as often as it is due.
    template <class Strike> State Advance(float time, const Strike& strike)
    {
        if (m_Struck == 0)
            Call(strike);
        if (m_Struck >= m_Count || m_Interval <= 0)
            return State::Over;
        for (m_Timer += time; m_Timer >= m_Interval; m_Timer -= m_Interval) {
            Call(strike);
            if (m_Struck >= m_Count)
                return State::OverWithStrike;
        }
        return State::GoesOn;
    }

    PulseClock() = default;

private:
    PulseClock(int count, float interval)
        : m_Count(count)
        , m_Interval(interval)
    {
    }
    template <class Strike> void Call(const Strike& strike)
    {
        ++m_Struck;
        strike();
    }

    int m_Count = 0, m_Struck = 0;
    float m_Interval = 0, m_Timer = 0; // seconds
};

} // namespace Corvane
