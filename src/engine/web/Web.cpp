/*
 * Sends web requests from coroutines and resumes them with an answer, a timeout or a cancellation.
 * send() checks the request, hands a shared Transfer to the thread and waits in an Exchange, which
 * lists itself in m_exchanges. The thread only sets isDone; advance() has to be called regularly
 * to find the finished and the late ones and resume their coroutines on the caller's thread.
 */
#include "engine/web/Web.h"

#include "engine/data/Text.h"
#include "engine/tasks/Wait.h"
#include "engine/web/WebThread.h"

#include <ifaddrs.h>
#include <net/if.h>

namespace eng {

namespace {

constexpr double UsualTimeout = 60; // seconds

bool hasControls(std::string_view text)
{
    // As unsigned char, the bytes of UTF-8 text from 0x80 up aren't negative and don't count as
    // controls.
    return std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < ' ' || c == 127; });
}

/// A line break in a header would begin a header of the sender's choice.
void check(const WebRequest& request)
{
    bool isFine = !request.url.empty() && !hasControls(request.url) && !hasControls(request.method);
    for (const WebHeader& header : request.headers)
        isFine = isFine && !hasControls(header.name) && !hasControls(header.value);
    if (!isFine)
        throw Error(ErrorKind::Argument, "a web request without an address, or with line breaks in its head");
}

bool findNetwork()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0)
        return true; // nobody knows: let the requests find out
    bool isFound = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        const bool isUp = one->ifa_flags & IFF_UP && one->ifa_flags & IFF_RUNNING;
        // An interface can be listed without an address, hence the test for null. The loopback
        // doesn't count as a network.
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        if (isUp && !(one->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6))
            isFound = true;
    }
    freeifaddrs(all);
    return isFound;
}

} // namespace

void WebRequest::setHeader(std::string_view name, std::string_view value)
{
    std::erase_if(
        headers, [&](const WebHeader& header) { return equalIgnoringAsciiCase(header.name, name); });
    headers.push_back({std::string(name), std::string(value)});
}

std::string_view WebAnswer::header(std::string_view name) const
{
    for (const WebHeader& one : headers) {
        if (equalIgnoringAsciiCase(one.name, name))
            return one.value;
    }
    return {};
}

/// The wait for one answer.
class Exchange final : private CancelListener {
public:
    // The time counts from here, not from the connection: without a timeout, a request made at
    // second 12 ends at 72. m_end reads m_transfer, which is declared before it and so is already
    // filled.
    Exchange(Web& web, std::shared_ptr<Transfer> transfer, CancelToken token)
        : m_web(web)
        , m_transfer(std::move(transfer))
        , m_token(std::move(token))
        , m_end(sinceStart() + (m_transfer->request.timeout > 0 ? m_transfer->request.timeout : UsualTimeout))
    {
    }

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> coroutine)
    {
        m_coroutine = coroutine;
        m_web.m_exchanges.push_back(this);
        m_token.listen(*this);
    }
    WebAnswer await_resume()
    {
        if (m_wasCancelled)
            throwCancelled();
        // Once isDone is set, the thread no longer touches the answer, so it can be moved out.
        if (m_transfer->isDone)
            return std::move(m_transfer->answer);
        return {.error = "no answer in time"};
    }

    bool isOver() const { return m_transfer->isDone || sinceStart() >= m_end; }
    bool isAnswered() const { return m_transfer->isDone; }
    void finish()
    {
        if (!m_transfer->isDone) {
            // The flag has to be set before the wake, or the thread could look, find nothing and
            // sleep again.
            m_transfer->isGivenUp = true;
            m_web.m_thread->wake();
        }
        // Leaving the list and the token comes first: the resumed coroutine may run to its end,
        // and this object, which lives in it, is gone then. Nothing may touch a member after
        // resume().
        std::erase(m_web.m_exchanges, this);
        forget();
        m_coroutine.resume();
    }
    void cancelled() override
    {
        m_wasCancelled = true;
        finish();
    }

private:
    Web& m_web;
    std::shared_ptr<Transfer> m_transfer;
    CancelToken m_token;
    double m_end; // real seconds since the start
    bool m_wasCancelled = false;
    std::coroutine_handle<> m_coroutine;
};

Web::Web(Reach reach, std::string program)
    : m_reach(reach)
    , m_program(std::move(program))
{
}

Web::~Web()
{
    // The exchanges still need m_thread to give up their transfers, so they end before the members
    // are destroyed.
    cancelAll();
}

Task<WebAnswer> Web::send(WebRequest request, CancelToken token)
{
    check(request);
    token.throwIfCancelled();
    const bool isNear = request.url.find("://127.0.0.1") != std::string::npos;
    if (m_reach == Reach::Nowhere || (m_reach == Reach::ThisMachine && !isNear)) {
        // Even this answer takes a frame, and a cancellation still counts meanwhile.
        co_await nextFrame(token);
        co_return WebAnswer{.error = "no network"};
    }
    if (!m_program.empty()) // many servers refuse whoever doesn't say who asks
        request.setHeader("User-Agent", m_program);
    if (!m_thread)
        m_thread = std::make_unique<WebThread>();
    const auto transfer = std::make_shared<Transfer>(std::move(request));
    m_thread->add(transfer);
    // The thread shares the transfer, so it stays alive there when this exchange has timed out or
    // been cancelled.
    co_return co_await Exchange(*this, transfer, std::move(token));
}

bool Web::isReachable()
{
    if (m_reach != Reach::Everywhere)
        return m_reach == Reach::ThisMachine;
    // A negative time means that nobody has asked yet.
    if (m_networkAskedAt < 0 || sinceStart() - m_networkAskedAt >= 1) {
        m_networkAskedAt = sinceStart();
        m_hasNetwork = findNetwork();
    }
    return m_hasNetwork;
}

void Web::advance()
{
    while (true) {
        // Each search starts anew, because a resumed task may send or cancel requests and so
        // invalidate the iterators.
        const auto over = std::find_if(
            m_exchanges.begin(), m_exchanges.end(), [](const Exchange* one) { return one->isOver(); });
        if (over == m_exchanges.end())
            return;
        (*over)->finish(); // others may come and go meanwhile
    }
}

void Web::cancelAll()
{
    // Each call takes its exchange off the list, so the front is another one every time.
    while (!m_exchanges.empty())
        m_exchanges.front()->cancelled();
}

size_t Web::running() const
{
    return static_cast<size_t>(std::count_if(
        m_exchanges.begin(), m_exchanges.end(), [](const Exchange* one) { return !one->isAnswered(); }));
}

} // namespace eng
