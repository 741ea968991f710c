#pragma once

#include "engine/tasks/Task.h"

namespace Corvane {

class ICrashService;

/// Waits until the condition holds, however long that takes. When it takes longer than the threshold, the
/// crash service hears of it: once as "SlowWait", and once more, when it is over, as "SlowComplete".
eng::Task<> WaitUntilWithSlowOperationReport(std::function<bool()> predicate, double thresholdSeconds,
    ICrashService& crashService, std::string serviceName, std::string operationName);

} // namespace Corvane
