#pragma once

#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"

#include <optional>

namespace Corvane {

class ICrashService;

/// Whether a clock may show that. The game wasn't there before, and won't be after; and at the end of time
/// dates stand still, so that whoever goes through a calendar goes on for ever.
inline const eng::DateTime EarliestTime(2020, 1, 1), LatestTime(3000, 1, 1);
inline bool IsCredible(eng::DateTime time)
{
    return time >= EarliestTime && time <= LatestTime;
}

/// Reads the clocks of well-known public servers, one after the other in a random order, until one answers.
/// None when there is no network or nobody answers; a server that is silent costs five seconds.
eng::Task<std::optional<eng::DateTime>> AskPublicTimeServers(ICrashService& crashService);

/// One of the two clocks is wrong then. The server's counts all the same.
void ReportIfAhead(ICrashService& crashService, const std::string& server, eng::DateTime time);

/// The date in the answer of a daytime server: "60000 23-02-25 18:30:00 ..." behind a line break.
std::optional<eng::DateTime> ParseDaytime(std::string_view answer);

} // namespace Corvane
