#pragma once

#include "engine/app/Engine.h"

#include <chrono>
#include <cstdlib>
#include <thread>

namespace Corvane {

/// Lets a tool's engine run until the task ends.
template <class T> T WaitFor(eng::Engine& engine, eng::Task<T> task)
{
    for (; task.pending(); std::this_thread::sleep_for(std::chrono::milliseconds(5)))
        engine.advance(0.005);
    return task.operator co_await().await_resume();
}

/// How makers tell their tools of the cloud. Throws when it isn't set.
inline std::string FromEnvironment(const char* name)
{
    const char* value = std::getenv(name);
    if (!value)
        throw eng::Error(eng::ErrorKind::Argument, std::string(name) + " isn't set");
    return value;
}

} // namespace Corvane
