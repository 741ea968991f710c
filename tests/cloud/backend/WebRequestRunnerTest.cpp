/*
 * Checks the chain of interceptors that a web request passes. The first test builds a chain of
 * Gates and reads their order from a shared log. The second sends through the game's default
 * runner to a local server, to see the key go out and the clock follow the answers. The third
 * gives hand-made headers to HttpServerTime, with no server at all.
 */
#include "cloud/backend/WebRequestRunner.h"

#include "TestGame.h"
#include "cloud/backend/BackendSetting.h"
#include "userdata/time/ITimeService.h"
#include "web/TestServer.h"

using namespace Corvane;

namespace {

using Response = TestServer::Response;

/// Notes when it's passed, on the way there and back.
class Gate final : public IWebRequestInterceptor {
public:
    Gate(char name, std::string& log)
        : m_Name(name)
        , m_Log(log)
    {
    }
    eng::Task<eng::WebAnswer> Intercept(eng::WebRequest request, WebRequestHandler next) const override
    {
        m_Log += m_Name;
        // The rest of the chain runs within this await, so the second note comes only after all
        // inner links have written theirs. With A, B and C the log grows to ABC on the way out and
        // to ABCCBA on the way back.
        eng::WebAnswer answer = co_await next(std::move(request));
        m_Log += m_Name;
        co_return answer;
    }

private:
    char m_Name;
    // Not owned: the string has to outlive the runner that holds the gate.
    std::string& m_Log;
};

} // namespace

TEST(WebRequestRunner, PassesItsLinksInOrderAndBack)
{
    TestServer server;
    server.On("GET /", [](const auto&) { return Response{}; });
    TestGame game;
    std::string log;
    const WebRequestRunner runner = WebRequestRunnerBuilder()
                                        .With(std::make_shared<Gate>('A', log))
                                        .With(std::make_shared<Gate>('B', log))
                                        .With(std::make_shared<Gate>('C', log))
                                        .Build();
    EXPECT_EQ(game.Run(runner.Send({.url = server.Url() + "/"})).status, 200);
    EXPECT_EQ(log, "ABCCBA");
}

TEST(WebRequestRunner, TellsTheBackendsKeyAndLearnsItsTime)
{
    TestServer server;
    // Makes a handler that refuses with 404 but dates its answer. The pointer is kept, which is
    // fine for the literals passed here.
    const auto later = [](const char* header) {
        return [header](const auto&) { return Response{404, "", {{"Date", header}}}; };
    };
    TestGame game;
    // Filled in before the default runner is asked for, so that it can't miss the address or the
    // key.
    auto& backend = game.Settings<BackendSetting>();
    backend.m_Hostname = server.Host();
    backend.m_Port = server.Port();
    backend.m_ApiKey = "open sesame";
    const auto& clock = game.Service<ITimeService>();
    const WebRequestRunner runner = game.Service<WebRequestRunnerFactory>().GetDefaultRunner();

    server.On("GET /v1/projects/bf/x", later("Thu, 02 May 2024 12:00:00 GMT"));
    try {
        game.Run(runner.Send({.url = backend.ProjectUrl() + "/x"}));
        // Reached only if Send returns normally, since a 404 has to come as a WebError that still
        // carries the answer.
        FAIL() << "a refusal must be thrown";
    } catch (const WebError& error) {
        EXPECT_EQ(error.Answer().status, 404);
    }
    EXPECT_EQ(server.Requests().back().Header("x-cv-api-key"), "open sesame");
    // At least noon, not exactly noon, because the clock runs on after the answer.
    EXPECT_GE(clock.UtcNow(), eng::DateTime(2024, 5, 2, 12)) << "a refusal knows the time too";

    // A day earlier than the first answer, so a clock that simply followed the server would fall
    // behind.
    server.On("GET /v1/projects/bf/x", later("Wed, 01 May 2024 12:00:00 GMT"));
    EXPECT_THROW(game.Run(runner.Send({.url = backend.ProjectUrl() + "/x"})), WebError);
    EXPECT_GE(clock.UtcNow(), eng::DateTime(2024, 5, 2, 12)) << "the clock never goes back";
}

TEST(WebRequestRunner, ReadsTheServersClockOnlyInItsTwoForms)
{
    const eng::Engine engine({});
    struct Case {
        const char* Why;
        std::vector<eng::WebHeader> Headers;
        int Hour; // -1: none
    };
    const eng::WebHeader date{"Date", "Wed, 01 May 2024 08:00:00 GMT"};
    // The two headers tell different hours, so the hour alone shows which one was read. A refused
    // x-cv-time falls back to Date, which gives 8, while an Age of even 0 rules Date out.
    const Case cases[] = {
        {"the usual header", {date}, 8},
        {"our own comes first", {date, {"x-cv-time", "2024-05-01T09:00:00Z"}}, 9},
        {"fractions are refused", {date, {"x-cv-time", "2024-05-01T09:00:00.5Z"}}, 8},
        {"out of a cache, though just put there", {date, {"Age", "0"}}, -1},
        {"another zone's name", {{"Date", "Wed, 01 May 2024 08:00:00 UTC"}}, -1},
        {"none at all", {}, -1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const eng::WebAnswer answer{.headers = c.Headers};
        const auto time = HttpServerTime::Now(answer, 0);
        // No real hour is -1, so it can't be mistaken for a time that was read.
        EXPECT_EQ(time ? time->hour() : -1, c.Hour);
    }
}
