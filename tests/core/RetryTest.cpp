/*
 * Checks two helpers for slow or failing work, both in the engine's time and not in real time.
 * RetryStrategy works out the rest before each attempt, and RunWithRetries repeats a task by it
 * until the task succeeds or the retries are used up. The other helper waits for a condition and
 * reports to the crash service when that takes too long.
 */
#include "core/Retry.h"

#include "core/ICrashService.h"
#include "core/ServiceDiagnosticsSnapshot.h"
#include "core/SlowWait.h"
#include "engine/app/Engine.h"

#include <gtest/gtest.h>

using namespace Corvane;

TEST(Retry, WaitsLongerAfterEachFailureUpToALimit)
{
    const eng::Engine engine({});
    const auto exact = RetryStrategy::Exponential(5, 100, 1000, 3, 0);
    // Attempt 0 is the first try and doesn't wait. Then the delay starts at 100 and triples: the
    // third retry waits 900, and the fourth would wait 2700 but is held at 1000.
    const int expected[] = {0, 100, 300, 900, 1000, 1000};
    for (int attempt = 0; attempt < 6; ++attempt)
        EXPECT_EQ(exact.GetDelay(attempt), expected[attempt]) << attempt;
    // Three to the power of 4999 is far beyond any number type here, and the limit has to hold all
    // the same.
    EXPECT_EQ(exact.GetDelay(5000), 1000);
    // A spread of 0.5 moves the delay by up to half either way, so 1000 becomes something from 500
    // to 1500.
    const auto spread = RetryStrategy::Exponential(5, 100, 1000, 3, 0.5f);
    for (int i = 0; i < 50; ++i) {
        EXPECT_GE(spread.GetDelay(4), 500);
        EXPECT_LE(spread.GetDelay(4), 1500) << "the limit holds before the spread";
    }
    // With a factor below 1 the delays would shrink from one failure to the next, so it's refused.
    EXPECT_THROW(RetryStrategy::Exponential(1, 100, 100, 0.5f), eng::Error);
}

TEST(Retry, TriesAgainAsOftenAsAllowed)
{
    struct Case {
        const char* Why;
        int MaxRetries, Failures, Attempts;
        double Seconds;
        bool Succeeds;
    };
    // The rests start at one second and double. Two retries take 1 + 2 = 3 seconds, four take 1 +
    // 2 + 4 + 8 = 15.
    const Case cases[] = {
        {"the first attempt costs no time", 0, 0, 1, 0, true},
        {"no retries allowed", 0, 1, 1, 0, false},
        {"the last allowed one succeeds", 2, 2, 3, 3, true},
        {"one failure too many", 2, 3, 3, 3, false},
        {"without limit", RetryStrategy::Unlimited, 4, 5, 15, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        eng::Engine engine({});
        int attempts = 0;
        const std::function<eng::Task<int>()> work = [&]() -> eng::Task<int> {
            if (++attempts <= c.Failures)
                throw std::runtime_error("no answer");
            return eng::finished(7);
        };
        int result = 0;
        eng::detach(
            [](eng::Task<int> running, int* answer) -> eng::Task<> {
                *answer = co_await std::move(running);
            }(RunWithRetries(work, RetryStrategy::Exponential(c.MaxRetries, 1000, 60000, 2, 0)), &result),
            [&](const std::exception_ptr&) { result = -1; });
        // 0 means that it still runs, 7 that it succeeded and -1 that it gave up. Steps of 0.25
        // add up without rounding, so the seconds can be compared exactly.
        while (result == 0)
            engine.advance(0.25);
        EXPECT_EQ(result, c.Succeeds ? 7 : -1);
        EXPECT_EQ(attempts, c.Attempts);
        EXPECT_EQ(eng::sinceStart(), c.Seconds);
    }
}

TEST(SlowWait, IsReportedWhenItTakesLongAndWhenItEnds)
{
    struct Reports final : ICrashService {
        std::string All;
        void LogService(const ServiceDiagnosticsSnapshot& snapshot) override
        {
            All += snapshot.Health + " " + snapshot.State[0].second + "; ";
        }
        void LogException(
            const std::exception_ptr&, std::string_view, const eng::Thing*, ExceptionBehaviour) override
        {
        }
    };
    // 59.5 seconds stay under the limit of 60 and leave no report. 75 seconds give one when the
    // limit is reached and another at the end.
    for (const auto& [seconds, expected] :
        {std::pair(59.5, ""), std::pair(75.0, "SlowWait 60.00; SlowComplete 75.00; ")}) {
        eng::Engine engine({});
        Reports reports;
        const eng::Task<> wait = WaitUntilWithSlowOperationReport(
            [end = seconds] { return eng::sinceStart() >= end; }, 60, reports, "Service", "Fetch");
        while (wait.pending())
            engine.advance(0.5);
        EXPECT_EQ(reports.All, expected);
    }
}
