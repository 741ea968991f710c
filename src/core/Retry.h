#pragma once

#include "engine/tasks/Wait.h"

#include <functional>

namespace Corvane {

/// How long to wait before work that failed is tried again: longer after each failure, and never quite the
/// same, so that devices don't come back all at once.
class RetryStrategy {
public:
    static constexpr int Unlimited = -1;

    /// Delays in milliseconds. `jitter`: how far they may be off, 0..1. Throws for numbers that make no
    /// sense.
    static RetryStrategy Exponential(
        int maxRetries, int initialDelayMs, int maxDelayMs, float multiplier = 2, float jitter = 0.1f);

    int GetDelay(int attempt) const; // after this attempt has failed; the first is 1
    bool ShouldRetry(int attempt) const { return m_MaxRetries < 0 || attempt <= m_MaxRetries; }

private:
    int m_MaxRetries = 0;
    int m_InitialDelayMs = 0, m_MaxDelayMs = 0;
    float m_Multiplier = 2, m_Jitter = 0;
};

/// Keeps work that failed from being tried again too soon: what is down isn't kept down by all who wait for
/// it.
class RetryPause {
public:
    explicit RetryPause(RetryStrategy strategy)
        : m_Strategy(strategy)
    {
    }

    bool IsOver() const { return eng::sinceStart() >= m_End; }
    void Failed() { m_End = eng::sinceStart() + m_Strategy.GetDelay(++m_Failures) / 1000.0; }
    void Worked() { *this = RetryPause(m_Strategy); }

private:
    RetryStrategy m_Strategy;
    int m_Failures = 0; // in a row
    double m_End = 0; // real seconds since the start
};

/// Logs that the work is given up, unless it may be tried again. Only while a failure is handled.
bool ShouldRetryAfterFailure(const RetryStrategy& strategy, int attempt);

/// Runs the operation until it succeeds once or the strategy gives up: then its last failure arrives. Waits
/// in real time, for servers don't pause with the game. A cancellation ends it at once.
template <class T>
eng::Task<T> RunWithRetries(
    std::function<eng::Task<T>()> operation, RetryStrategy strategy, eng::CancelToken token = {})
{
    for (int attempt = 1;; ++attempt) {
        token.throwIfCancelled();
        try {
            co_return co_await operation();
        } catch (...) {
            if (eng::isCancelled(std::current_exception()))
                throw;
            token.throwIfCancelled();
            if (!ShouldRetryAfterFailure(strategy, attempt))
                throw;
        }
        co_await eng::delay(strategy.GetDelay(attempt) / 1000.0, eng::Clock::Real, token);
    }
}

} // namespace Corvane
