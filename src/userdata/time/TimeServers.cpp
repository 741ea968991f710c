#include "userdata/time/TimeServers.h"

#include "core/ICrashService.h"
#include "engine/data/Clock.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "engine/web/Web.h"

#include <algorithm>
#include <array>

namespace Corvane {

namespace {

constexpr double ServerPatience = 5; // seconds for each
constexpr double MostAhead = 300; // seconds by which a right clock may be ahead of the device's

std::optional<eng::DateTime> ReadClock(const eng::WebRequest& request, const eng::WebAnswer& answer)
{
    if (!answer.isSuccess())
        return {};
    return request.url.starts_with("tcp:") ? ParseDaytime(answer.body)
                                           : eng::parseDate(answer.header("Date"), eng::HttpDate);
}

} // namespace

void ReportIfAhead(ICrashService& crashService, const std::string& server, eng::DateTime time)
{
    if ((time - eng::now()).totalSeconds() > MostAhead)
        crashService.LogException(FailureOf(
            eng::format("Server {0} time is wrong!!! Server: {1} UTC: {2}", server, time, eng::now())));
}

std::optional<eng::DateTime> ParseDaytime(std::string_view answer)
{
    constexpr size_t Position = 7, Length = 17;
    return answer.size() < Position + Length
        ? std::nullopt
        : eng::parseDate(answer.substr(Position, Length), eng::ShortDate);
}

eng::Task<std::optional<eng::DateTime>> AskPublicTimeServers(ICrashService& crashService)
{
    // None that lives from knowing people: players are asked what may be known of them only later. And none
    // that answers from a cache: its date may be that of yesterday.
    std::array urls{"tcp://time.nist.gov:13", "https://www.debian.org/", "https://www.kernel.org/"};
    if (!eng::Web::current().isReachable())
        co_return std::nullopt;
    eng::StrongRandom().shuffle(urls);
    for (const char* url : urls) {
        // Only the head counts, and where a page has moved its server's clock is as good.
        eng::WebRequest request{.url = url, .method = "HEAD", .timeout = ServerPatience, .redirects = 0};
        if (request.url.starts_with("tcp:"))
            request.method = "GET";
        const eng::WebAnswer answer = co_await eng::Web::current().send(request);
        const std::optional<eng::DateTime> time = ReadClock(request, answer);
        if (!time || !IsCredible(*time))
            continue;
        eng::logInfo(eng::format("time of {0}: {1}, on this device {2}", url, *time, eng::now()));
        ReportIfAhead(crashService, url, *time);
        co_return time;
    }
    co_return std::nullopt;
}

} // namespace Corvane
