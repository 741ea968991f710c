#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace eng {

class Thing;

enum class LogLevel { Info, Warning, Error, Exception };

/// The object, if given, adds its path to the line.
void logInfo(std::string_view text, const Thing* about = nullptr);
void logWarning(std::string_view text, const Thing* about = nullptr);
void logError(std::string_view text, const Thing* about = nullptr);
void logException(const std::exception_ptr& failure, const Thing* about = nullptr);

/// Hears every line until it is replaced; tests use it to see what was reported. May be called from any
/// thread.
using LogListener = std::function<void(LogLevel, const std::string& text)>;
LogListener setLogListener(LogListener listener);

/// Where failures of guarded calls go, instead of the log. The game sets it once; answers the earlier one.
using FailureHandler = std::function<void(const std::exception_ptr&, const Thing* about)>;
FailureHandler setFailureHandler(FailureHandler handler);

/// Tells the handler or, without one, the log. Cancelled is no failure and stays silent.
void reportFailure(const std::exception_ptr& failure, const Thing* about = nullptr);

/// Calls game code: an exception is reported, and the caller goes on with the next one.
template <class Call> void guard(const Thing* about, Call&& call)
{
    try {
        call();
    } catch (...) {
        reportFailure(std::current_exception(), about);
    }
}

} // namespace eng
