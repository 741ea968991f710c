#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "engine/web/Web.h"

#include <functional>
#include <memory>
#include <optional>

namespace Corvane {

class BackendSetting;
class ITimeService;

/// What `WebRequestRunner::Send` throws for everything but a success.
class WebError final : public eng::Error {
public:
    explicit WebError(eng::WebAnswer answer);

    const eng::WebAnswer& Answer() const { return m_Answer; }

private:
    eng::WebAnswer m_Answer;
};

using WebRequestHandler = std::function<eng::Task<eng::WebAnswer>(eng::WebRequest)>;

/// One link of the chain that a request passes: it changes the request, calls `next` once, and may look at
/// what comes back.
class IWebRequestInterceptor {
public:
    virtual ~IWebRequestInterceptor() = default;
    virtual eng::Task<eng::WebAnswer> Intercept(eng::WebRequest request, WebRequestHandler next) const = 0;
};

/// Sends requests through a fixed chain. One `Send` is one exchange: nothing is tried again.
class WebRequestRunner {
public:
    using Interceptors = std::vector<std::shared_ptr<const IWebRequestInterceptor>>;

    WebRequestRunner() = default;
    explicit WebRequestRunner(Interceptors interceptors) // the first one is the outermost
        : m_Interceptors(std::move(interceptors))
    {
    }

    /// A successful answer; throws a `WebError` for any other, and when it's cancelled.
    eng::Task<eng::WebAnswer> Send(eng::WebRequest request, eng::CancelToken token = {}) const;

private:
    Interceptors m_Interceptors;
};

class WebRequestRunnerBuilder {
public:
    /// With its key, and its patience.
    static WebRequestRunnerBuilder ForBackend(const BackendSetting& backend);
    WebRequestRunnerBuilder& With(std::shared_ptr<const IWebRequestInterceptor> interceptor);
    WebRequestRunnerBuilder& WithHeader(std::string name, std::string value); // nothing without a value
    WebRequestRunnerBuilder& WithTimeout(int seconds); // for requests that have none of their own
    /// Tells the game's clock what the server's clock says.
    WebRequestRunnerBuilder& WithTimeSync(ITimeService* timeService);
    WebRequestRunner Build() const { return WebRequestRunner(m_Interceptors); }

private:
    WebRequestRunner::Interceptors m_Interceptors;
};

namespace HttpServerTime {

/// The server's clock as the answer's head tells it; none in any other form than the two known ones.
std::optional<eng::DateTime> ParseHeader(const eng::WebAnswer& answer);
/// The server's time now that the answer has arrived: half of the way there and back is added. None for
/// answers out of a cache. `sentAt`: real seconds since the start.
std::optional<eng::DateTime> Now(const eng::WebAnswer& answer, double sentAt);

} // namespace HttpServerTime

/// Makes the runners for one server. The game has one, for its backend.
class WebRequestRunnerFactory : public virtual Locatable {
public:
    /// A new builder with the server's usual links; callers may add more.
    virtual WebRequestRunnerBuilder NewRunnerBuilder() const = 0;
    WebRequestRunner GetDefaultRunner() const { return NewRunnerBuilder().Build(); }
};

} // namespace Corvane
