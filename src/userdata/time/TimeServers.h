#pragma once

#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"

#include <optional>

namespace Corvane {

class ICrashService;

/// Reads the clocks of well-known public servers, one after the other in a random order, until one answers.
/// None when there is no network or nobody answers; a server that is silent costs five seconds.
eng::Task<std::optional<eng::DateTime>> AskPublicTimeServers(ICrashService& crashService);

/// The date in the answer of a daytime server: "60000 23-02-25 18:30:00 ..." behind a line break.
std::optional<eng::DateTime> ParseDaytime(std::string_view answer);

} // namespace Corvane
