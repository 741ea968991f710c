/*
 * Checks a strategy's numbers once, when it is built, so that the delays can rely on them. After
 * each failure RunWithRetries asks here whether to go on, then waits for the delay of that same
 * attempt.
 */
#include "core/Retry.h"

#include "engine/data/Random.h"

#include <cmath>

namespace Corvane {

RetryStrategy RetryStrategy::Exponential(
    int maxRetries, int initialDelayMs, int maxDelayMs, float multiplier, float jitter)
{
    const auto require = [](bool isFine, const char* what) {
        if (!isFine)
            throw eng::Error(eng::ErrorKind::Argument, what);
    };
    require(initialDelayMs >= 0, "initialDelayMs cannot be negative");
    require(maxDelayMs >= 0, "maxDelayMs cannot be negative");
    require(multiplier >= 1, "multiplier must be >= 1.0");
    require(jitter >= 0 && jitter <= 1, "jitter must be in <0.0, 1.0>");
    RetryStrategy strategy;
    strategy.m_MaxRetries = maxRetries;
    strategy.m_InitialDelayMs = initialDelayMs;
    strategy.m_MaxDelayMs = maxDelayMs;
    strategy.m_Multiplier = multiplier;
    strategy.m_Jitter = jitter;
    return strategy;
}

int RetryStrategy::GetDelay(int attempt) const
{
    if (attempt < 1)
        return 0;
    // With 100 ms, multiplier 2 and a cap of 1000, attempts 1 to 5 give 100, 200, 400, 800 and
    // 1000. Growth stays in double, so it is capped before it could overflow an int.
    const double grown = m_InitialDelayMs * std::pow(double(m_Multiplier), attempt - 1);
    const double delay = std::min(grown, double(m_MaxDelayMs));
    const auto spread = static_cast<float>(delay * m_Jitter);
    // The spread comes after the cap: 1000 ms with jitter 0.1 ends between about 900 and 1100.
    return static_cast<int>(delay + (spread > 0 ? eng::StrongRandom().range(-spread, spread) : 0));
}

bool ShouldRetryAfterFailure(const RetryStrategy& strategy, int attempt)
{
    // With 3 retries, attempts 1 to 3 may be followed by another, so the work runs four times at
    // most.
    if (strategy.ShouldRetry(attempt))
        return true;
    eng::logError("[RetryHelper] Operation failed after " + std::to_string(attempt)
        + " attempts. Rethrowing. Error: " + eng::describe(std::current_exception()));
    return false;
}

} // namespace Corvane
