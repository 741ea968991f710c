/*
 * Checks how probes of web addresses turn into an online status, with time moved on by hand. The
 * first test goes from backup probe to failing checks, recovery and a lost network; the second has
 * a server that never answers.
 */
#include "TestGame.h"
#include "cloud/connectivity/ConnectivitySetting.h"
#include "cloud/connectivity/IConnectivity.h"
#include "web/TestServer.h"

namespace Corvane {
namespace {

TEST(Connectivity, ForgivesLostAnswersButNotALostNetwork)
{
    TestServer server;
    server.On("HEAD /there", [](const auto&) { return TestServer::Response{204}; });
    TestGame game;
    auto& settings = game.Settings<ConnectivitySetting>();
    // The server has no handler for these two, so both fail before the backup answers: three
    // requests in all.
    settings.m_PrimaryProbeUrls = {server.Url() + "/gone", server.Url() + "/lost"};
    settings.m_BackupProbeUrls = {server.Url() + "/there"};
    const auto& connectivity = game.Service<IConnectivity>();
    game.Advance(0.5);
    EXPECT_TRUE(connectivity.IsOnline());
    EXPECT_EQ(server.Requests().size(), 3u);

    server.SetMood(TestServer::Mood::Broken);
    struct Step {
        double Seconds;
        bool IsOnline;
        const char* Why;
    };
    // The checks fall within 31, 47 and 58 seconds in all, and only the third failure in a row
    // changes the status.
    for (const Step& step : {Step{31, true, "one check failed"}, {16, true, "the next one came sooner"},
             {11, false, "and the third one decides"}}) {
        game.Advance(step.Seconds);
        EXPECT_EQ(connectivity.IsOnline(), step.IsOnline) << step.Why;
    }
    server.SetMood(TestServer::Mood::Fine);
    // A single good check is enough to be online again.
    game.Advance(6);
    EXPECT_TRUE(connectivity.IsOnline());
    eng::Web::current().setReach(eng::Reach::Nowhere);
    // No three failures are needed here: without a network the status changes within about a
    // second.
    game.Advance(1.1);
    EXPECT_EQ(connectivity.Status(), OnlineStatus::Offline);
}

TEST(Connectivity, NobodyWaitsForSilentServers)
{
    TestServer server;
    server.SetMood(TestServer::Mood::Silent);
    TestGame game;
    auto& settings = game.Settings<ConnectivitySetting>();
    settings.m_PrimaryProbeUrls = {server.Url()};
    // A silent server never ends a request itself, so the timeout has to.
    settings.m_ProbeTimeoutSeconds = 2;
    const auto& connectivity = game.Service<IConnectivity>();
    game.Advance(22); // three checks, and the pauses between them
    EXPECT_EQ(connectivity.Status(), OnlineStatus::Offline);
}

} // namespace
} // namespace Corvane
