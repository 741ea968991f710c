#include "cloud/backend/WebRequestRunner.h"

#include "cloud/backend/BackendSetting.h"
#include "engine/tasks/Time.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

eng::Task<eng::WebAnswer> SendCore(eng::WebRequest request, eng::CancelToken token)
{
    eng::WebAnswer answer = co_await eng::Web::current().send(std::move(request), std::move(token));
    if (!answer.isSuccess())
        throw WebError(std::move(answer));
    co_return answer;
}

class HeaderInterceptor final : public IWebRequestInterceptor {
public:
    HeaderInterceptor(std::string name, std::string value)
        : m_Name(std::move(name))
        , m_Value(std::move(value))
    {
    }
    eng::Task<eng::WebAnswer> Intercept(eng::WebRequest request, WebRequestHandler next) const override
    {
        if (!m_Name.empty() && !m_Value.empty())
            request.setHeader(m_Name, m_Value);
        return next(std::move(request));
    }

private:
    std::string m_Name, m_Value;
};

class TimeoutInterceptor final : public IWebRequestInterceptor {
public:
    explicit TimeoutInterceptor(int seconds)
        : m_TimeoutSeconds(seconds)
    {
    }
    eng::Task<eng::WebAnswer> Intercept(eng::WebRequest request, WebRequestHandler next) const override
    {
        if (request.timeout == 0)
            request.timeout = m_TimeoutSeconds;
        return next(std::move(request));
    }

private:
    int m_TimeoutSeconds;
};

class ServerTimeSyncInterceptor final : public IWebRequestInterceptor {
public:
    explicit ServerTimeSyncInterceptor(ITimeService* timeService)
        : m_TimeService(timeService)
    {
    }
    eng::Task<eng::WebAnswer> Intercept(eng::WebRequest request, WebRequestHandler next) const override
    {
        return Watch(m_TimeService, std::move(request), std::move(next));
    }

private:
    /// A refusal knows the time as well.
    static eng::Task<eng::WebAnswer> Watch(
        ITimeService* timeService, eng::WebRequest request, WebRequestHandler next)
    {
        const double sentAt = eng::sinceStart();
        const auto tell = [&](const eng::WebAnswer& answer) {
            const auto time = HttpServerTime::Now(answer, sentAt);
            if (time && timeService)
                timeService->SetServerTimeUtc(*time);
        };
        try {
            eng::WebAnswer answer = co_await next(std::move(request));
            tell(answer);
            co_return answer;
        } catch (const WebError& error) {
            tell(error.Answer());
            throw;
        }
    }

    ITimeService* m_TimeService;
};

} // namespace

WebError::WebError(eng::WebAnswer answer)
    : eng::Error(eng::ErrorKind::Network, answer.error)
    , m_Answer(std::move(answer))
{
}

eng::Task<eng::WebAnswer> WebRequestRunner::Send(eng::WebRequest request, eng::CancelToken token) const
{
    WebRequestHandler handler
        = [token = std::move(token)](eng::WebRequest ready) { return SendCore(std::move(ready), token); };
    for (size_t i = m_Interceptors.size(); i-- > 0;)
        handler = [link = m_Interceptors[i], next = std::move(handler)](
                      eng::WebRequest passing) { return link->Intercept(std::move(passing), next); };
    return handler(std::move(request));
}

WebRequestRunnerBuilder WebRequestRunnerBuilder::ForBackend(const BackendSetting& backend)
{
    return WebRequestRunnerBuilder()
        .WithHeader("x-cv-api-key", backend.m_ApiKey)
        .WithTimeout(backend.m_Timeout);
}

WebRequestRunnerBuilder& WebRequestRunnerBuilder::With(
    std::shared_ptr<const IWebRequestInterceptor> interceptor)
{
    m_Interceptors.push_back(std::move(interceptor));
    return *this;
}

WebRequestRunnerBuilder& WebRequestRunnerBuilder::WithHeader(std::string name, std::string value)
{
    return With(std::make_shared<HeaderInterceptor>(std::move(name), std::move(value)));
}

WebRequestRunnerBuilder& WebRequestRunnerBuilder::WithTimeout(int seconds)
{
    return With(std::make_shared<TimeoutInterceptor>(seconds));
}

WebRequestRunnerBuilder& WebRequestRunnerBuilder::WithTimeSync(ITimeService* timeService)
{
    return With(std::make_shared<ServerTimeSyncInterceptor>(timeService));
}

std::optional<eng::DateTime> HttpServerTime::ParseHeader(const eng::WebAnswer& answer)
{
    const auto time = eng::parseDate(answer.header("x-cv-time"), eng::IsoDate);
    return time ? time : eng::parseDate(answer.header("Date"), eng::HttpDate);
}

std::optional<eng::DateTime> HttpServerTime::Now(const eng::WebAnswer& answer, double sentAt)
{
    const auto time = ParseHeader(answer);
    if (!time || !answer.header("Age").empty())
        return {};
    const double roundTrip = std::max(0., eng::sinceStart() - sentAt);
    return *time + eng::TimeSpan::ofSeconds(roundTrip / 2);
}

} // namespace Corvane
