/*
 * Waits in two stages: until the condition holds or the threshold has passed, then, after a
 * report, for the condition alone.
 */
#include "core/SlowWait.h"

#include "core/ICrashService.h"
#include "core/ServiceDiagnosticsSnapshot.h"
#include "engine/data/Format.h"
#include "engine/tasks/Wait.h"

namespace Corvane {

// The crash service is used after the waits, so it must outlive the task; the texts and the
// condition are the task's own copies.
eng::Task<> WaitUntilWithSlowOperationReport(std::function<bool()> predicate, double thresholdSeconds,
    ICrashService& crashService, std::string serviceName, std::string operationName)
{
    const double start = eng::sinceStart();
    const auto report = [&](const char* health) {
        crashService.LogService({serviceName, operationName, health,
            {{"elapsedSeconds", eng::format("{0:F2}", eng::sinceStart() - start)},
                {"thresholdSeconds", eng::format("{0:F2}", thresholdSeconds)}}});
    };
    bool isOver = false;
    co_await eng::until([&] {
        // Time is checked first: a threshold of 0 reports even when the condition already holds.
        if (eng::sinceStart() - start >= thresholdSeconds)
            return true;
        return isOver = predicate();
    });
    if (isOver)
        co_return;
    report("SlowWait");
    co_await eng::until(predicate);
    report("SlowComplete");
}

} // namespace Corvane
