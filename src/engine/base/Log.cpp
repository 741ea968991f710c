/*
 * Writes log lines to stderr and passes them to one listener; failures go to a handler if there is
 * one. The four log functions share write(), and reportFailure() falls back on logException(). The
 * mutex guards the listener and the output, not the failure handler.
 */
#include "engine/base/Log.h"

#include "engine/base/Error.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace eng {

std::string path(const Thing* thing); // of the objects above this floor; empty without a thing

namespace {

std::mutex s_Mutex; // the engine's own threads log too
LogListener s_Listener;
FailureHandler s_FailureHandler;

void write(LogLevel level, const char* name, std::string_view text, const Thing* about)
{
    std::string line(text);
    if (about) {
        if (const std::string where = path(about); !where.empty())
            line += " [" + where + "]";
    }
    // Copied under the lock but called after it is released: a listener may log or replace itself,
    // which would deadlock on this mutex otherwise.
    LogListener listener;
    {
        const std::lock_guard lock(s_Mutex);
        std::fprintf(stderr, "%s: %s\n", name, line.c_str());
        listener = s_Listener;
    }
    if (listener)
        listener(level, line);
}

} // namespace

void logInfo(std::string_view text, const Thing* about)
{
    write(LogLevel::Info, "info", text, about);
}

void logWarning(std::string_view text, const Thing* about)
{
    write(LogLevel::Warning, "warning", text, about);
}

void logError(std::string_view text, const Thing* about)
{
    write(LogLevel::Error, "error", text, about);
}

void logException(const std::exception_ptr& failure, const Thing* about)
{
    write(LogLevel::Exception, "exception", describe(failure), about);
}

LogListener setLogListener(LogListener listener)
{
    const std::lock_guard lock(s_Mutex);
    return std::exchange(s_Listener, std::move(listener));
}

// Takes no lock, so set it while no other thread reports failures.
FailureHandler setFailureHandler(FailureHandler handler)
{
    return std::exchange(s_FailureHandler, std::move(handler));
}

void reportFailure(const std::exception_ptr& failure, const Thing* about)
{
    if (isCancelled(failure))
        return;
    if (!s_FailureHandler)
        return logException(failure, about);
    try {
        s_FailureHandler(failure, about);
    } catch (...) {
        // Goes to the log and not through reportFailure(), where a handler that keeps throwing
        // would be called without end.
        logException(std::current_exception(), about);
    }
}

} // namespace eng
