/*
 * Turns analytic events into log lines, whatever module they are meant for. Level-ups and logins
 * become ordinary events first, so all three kinds pass through LogEvent, which has TextOf write
 * out each parameter.
 */
#include "engine/data/Format.h"
#include "framework/RegisterService.h"
#include "platform/IAnalyticService.h"

namespace Corvane {
namespace {

std::string TextOf(const AnalyticEvent::Value& value)
{
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    if (const auto* number = std::get_if<int64_t>(&value))
        return std::to_string(*number);
    // Only a double can be left here, as the other two alternatives have returned.
    return eng::format("{0:0.##}", std::get<double>(value));
}

/// Stands in for the analytics modules: one line in the log for each event.
class LoggedAnalytics final : public IAnalyticService {
    void LogEvent(AnalyticModuleType, const AnalyticEvent& event) override
    {
        std::string line = "analytics: " + event.Name;
        for (const auto& [name, value] : event.Parameters)
            line += " " + name + "=" + TextOf(value);
        eng::logInfo(line);
    }
    void LogUserLevelUp(AnalyticModuleType type, int level) override
    {
        // Level 7 is logged as "analytics: level_up level=7".
        LogEvent(type, {"level_up", {{"level", int64_t(level)}}});
    }
    void LogGameLogin(AnalyticModuleType type) override { LogEvent(type, {"login"}); }
};

const RegisterService<LoggedAnalytics> Registered("AnalyticService");

} // namespace
} // namespace Corvane
