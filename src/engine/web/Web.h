#pragma once

#include "engine/tasks/Promise.h"
#include "engine/types/Single.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

class Exchange;
class WebThread;

struct WebHeader {
    std::string name, value;
};

struct WebRequest {
    std::string url; // http or https; "tcp://host:port" for a server that talks without being asked
    std::string method = "GET";
    std::vector<WebHeader> headers{};
    std::string body{};
    double timeout = 0; // real seconds for all of it; 0: nobody has set one, and it ends after a minute
    int redirects = 10; // how many are followed

    void setHeader(std::string_view name, std::string_view value); // in place of one of that name
};

struct WebAnswer {
    enum class Outcome {
        Success,
        NoAnswer, // no network, no such host, refused, broken off, too late
        Refusal, // a status of 400 or more
        BadData, // it can't be unpacked, or is too large
    };
    Outcome outcome = Outcome::NoAnswer;
    int status = 0; // 0 without an answer
    std::string error{}; // empty after a success
    std::string body{};
    std::vector<WebHeader> headers{};

    bool isSuccess() const { return outcome == Outcome::Success; }
    /// Empty when it's missing; the case of its letters doesn't count.
    std::string_view header(std::string_view name) const;
};

/// How far requests may go.
enum class Reach { Nowhere, ThisMachine, Everywhere };

/// Asks servers, off the main thread; the tasks go on in it. Whatever the server does or fails to do, the
/// task ends: with an answer that tells what went wrong, or as cancelled.
///
///     const WebAnswer answer = co_await eng::Web::current().send({.url = url}, eng::life(*this));
///     if (answer.isSuccess())
///         Read(answer.body);
class Web : public Single<Web> {
public:
    Web(Reach reach, std::string program);
    ~Web();

    /// Throws only for a request that makes no sense, and when it's cancelled: then the connection goes too.
    Task<WebAnswer> send(WebRequest request, CancelToken token = {});

    /// Whether the device has a network at all; asks the system once a second at most.
    bool isReachable();
    void setReach(Reach reach) { m_reach = reach; }

    /// Ends the tasks of what was answered or took too long.
    void advance();
    void cancelAll();
    /// Requests whose answer isn't there yet. Tests let real time pass while there are any.
    size_t running() const;

private:
    friend class Exchange;

    Reach m_reach;
    std::string m_program;
    bool m_hasNetwork = false;
    double m_networkAskedAt = -1;
    std::vector<Exchange*> m_exchanges; // each lives in its coroutine
    std::unique_ptr<WebThread> m_thread; // made by the first request
};

} // namespace eng
