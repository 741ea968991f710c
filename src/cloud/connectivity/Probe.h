#pragma once

#include "engine/tasks/Task.h"

#include <string>
#include <vector>

namespace Corvane {

/// How servers are asked whether they are there.
struct Probe {
    std::string Method;
    double Timeout = 15; // seconds for each
    size_t AtOnce = 3;
};

/// True as soon as one of them answers, in a random order; the others are then given up.
eng::Task<bool> AnyAnswers(std::vector<std::string> urls, Probe probe, eng::CancelToken token);

} // namespace Corvane
