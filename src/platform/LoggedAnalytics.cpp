#include "framework/RegisterService.h"
#include "platform/IAnalyticService.h"

namespace Corvane {
namespace {

/// Stands in for the analytics modules: one line in the log for each event.
class LoggedAnalytics final : public IAnalyticService {
    void LogGameLogin(AnalyticModuleType) override { eng::logInfo("analytics: game login"); }
};

const RegisterService<LoggedAnalytics> Registered("AnalyticService");

} // namespace
} // namespace Corvane
