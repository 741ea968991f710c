#include "engine/app/Engine.h"
#include "web/TestServer.h"

#include <gtest/gtest.h>

namespace {

using Outcome = eng::WebAnswer::Outcome;
using Mood = TestServer::Mood;

/// An engine and a server that it may reach.
struct Net {
    TestServer Server;
    eng::Engine Engine{{.reach = eng::Reach::ThisMachine, .program = "tester"}};

    eng::WebAnswer Ask(eng::WebRequest request)
    {
        const eng::Task<eng::WebAnswer> task = eng::Web::current().send(std::move(request));
        while (task.pending())
            Step();
        return task.operator co_await().await_resume();
    }
    void Step()
    {
        TestServer::LetAnswersCome();
        Engine.advance(0.1);
    }
};

} // namespace

TEST(Web, SendsAllOfARequestAndReadsAllOfTheAnswer)
{
    Net net;
    net.Server.On("PUT /a b", [](const TestServer::Request& request) {
        return TestServer::Response{201,
            request.Body + request.Header("If-Match") + request.Parameter("x") + request.Header("User-Agent"),
            {{"ETag", "five"}}};
    });
    const eng::WebAnswer answer = net.Ask({.url = net.Server.Url() + "/a%20b?x=1%2B1",
        .method = "PUT",
        .headers = {{"if-match", "four"}},
        .body = "body "});
    EXPECT_TRUE(answer.isSuccess()) << answer.error;
    EXPECT_EQ(answer.status, 201);
    EXPECT_EQ(answer.body, "body four1+1tester");
    EXPECT_EQ(answer.header("etag"), "five");
    EXPECT_EQ(answer.header("Age"), "");
}

TEST(Web, EndsWhateverTheServerDoes)
{
    struct Case {
        Mood Server;
        Outcome Expected;
        int Status;
    };
    const Case cases[] = {
        {Mood::Fine, Outcome::Success, 200},
        {Mood::Silent, Outcome::NoAnswer, 0},
        {Mood::Half, Outcome::NoAnswer, 200},
        {Mood::Garbage, Outcome::NoAnswer, 0},
        {Mood::Broken, Outcome::Refusal, 500},
        {Mood::HangsUp, Outcome::NoAnswer, 0},
    };
    Net net;
    net.Server.On("GET /", [](const auto&) { return TestServer::Response{200, "a long enough answer"}; });
    for (const Case& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.Server));
        net.Server.SetMood(c.Server);
        const double start = eng::sinceStart();
        const eng::WebAnswer answer = net.Ask({.url = net.Server.Url() + "/", .timeout = 3});
        EXPECT_EQ(answer.outcome, c.Expected) << answer.error;
        EXPECT_EQ(answer.status, c.Status);
        EXPECT_EQ(answer.error.empty(), answer.isSuccess());
        EXPECT_LT(eng::sinceStart() - start, c.Server == Mood::Silent ? 3.2 : 0.3);
    }
    net.Server.Go();
    EXPECT_EQ(net.Ask({.url = net.Server.Url()}).outcome, Outcome::NoAnswer);
}

TEST(Web, IsCancelledWithItsOwnerAndWithTheEngine)
{
    Net net;
    net.Server.SetMood(Mood::Silent);
    const eng::CancelSource owner;
    const auto ask = [&](eng::CancelToken token) {
        return eng::Web::current().send({.url = net.Server.Url()}, std::move(token));
    };
    const eng::Task<eng::WebAnswer> first = ask(owner.token());
    const eng::Task<eng::WebAnswer> second = ask({});
    net.Step();
    owner.cancel();
    EXPECT_FALSE(first.pending());
    EXPECT_TRUE(second.pending());
    EXPECT_THROW(first.operator co_await().await_resume(), eng::Error);
    eng::Web::current().cancelAll();
    EXPECT_THROW(second.operator co_await().await_resume(), eng::Error);
    EXPECT_EQ(eng::Web::current().running(), 0u);
}

TEST(Web, TakesNoRequestThatCouldSmuggleAnother)
{
    Net net;
    for (const eng::WebRequest& request : {eng::WebRequest{.url = net.Server.Url() + "/ HTTP/1.1\r\nX: 1"},
             eng::WebRequest{.url = net.Server.Url(), .headers = {{"Key", "a\nOther: b"}}}})
        EXPECT_THROW(net.Ask(request), eng::Error);
    EXPECT_EQ(net.Ask({.url = "http://example.invalid"}).error, "no network") << "tests stay on this machine";
    EXPECT_EQ(net.Ask({.url = "file:///etc/hostname#://127.0.0.1"}).outcome, Outcome::NoAnswer);
    EXPECT_TRUE(net.Server.Requests().empty());
}
