#pragma once

#include <algorithm>

namespace Corvane {

/// When a combatant attacks: each time that its cooldown is over. Who finds nobody then looks again a moment
/// later, and shoots at once when somebody comes.
class AttackCadence {
public:
    void Begin(float secondsToTheFirst) { *this = AttackCadence(secondsToTheFirst); }
    void SetCooldown(float seconds) { m_CooldownTime = seconds; }
    void SetCooldownInProgress(float seconds) // what was gathered counts as much as before
    {
        m_CooldownTimer = Share() * seconds;
        m_CooldownTime = seconds;
    }
    float Cooldown() const { return m_CooldownTime; } // seconds
    void Block(float seconds) { m_BlockTimer = seconds; } // while an attack plays out
    float SecondsToAttack() const { return m_BlockTimer + m_CooldownTime - m_CooldownTimer; }
    float Share() const // of the cooldown that has passed: 0 to 1
    {
        return m_CooldownTime > 0 ? std::clamp(m_CooldownTimer / m_CooldownTime, 0.f, 1.f) : 1;
    }

    /// `attack` hears how long ago it was due, in seconds, and answers whether it found anybody. True after
    /// an attack. Who isn't ready yet attacks as soon as he is.
    template <class Attack> bool Advance(float time, const Attack& attack, bool isReady = true)
    {
        if (m_BlockTimer > 0) {
            m_BlockTimer -= time;
            if (m_BlockTimer > 0)
                return false;
            m_CooldownTimer -= m_BlockTimer; // by design: the rest of the frame counts beside the frame
            m_BlockTimer = 0;
        }
        m_CooldownTimer += time;
        m_NoTargetTimer -= time;
        if (m_CooldownTimer <= m_CooldownTime || m_NoTargetTimer >= 0)
            return false;
        if (!isReady) {
            m_CooldownTimer = m_CooldownTime;
            return false;
        }
        // Waiting is no flight.
        const float overdue = m_CooldownTimer - m_CooldownTime - (m_NoTargetWait ? NoTargetTime : 0);
        m_NoTargetWait = !attack(std::max(overdue, 0.f));
        if (m_NoTargetWait) {
            m_CooldownTimer = m_CooldownTime;
            m_NoTargetTimer = NoTargetTime;
            return false;
        }
        m_NoTargetTimer = 0;
        m_CooldownTimer -= m_CooldownTime;
        return true;
    }

    AttackCadence() = default;

private:
    static constexpr float NoTargetTime = 0.2f; // seconds until it looks again for somebody

    explicit AttackCadence(float secondsToTheFirst)
        : m_CooldownTime(secondsToTheFirst)
    {
    }

    float m_CooldownTime = 1, m_CooldownTimer = 0; // seconds, as all here
    float m_BlockTimer = 0;
    float m_NoTargetTimer = 0;
    bool m_NoTargetWait = false; // the last attempt found nobody
};

} // namespace Corvane
