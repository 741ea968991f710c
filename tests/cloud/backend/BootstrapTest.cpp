/*
 * Starts a new game for each of a row of bootstrap answers and checks what it makes of them: the
 * flag, the minimum version, the server's time, the number of attempts and the online status. Each
 * case has its own server and game folder. Only BootstrapConfig.json is carried on from one to the
 * next, so the order of the cases matters.
 */
#include "TestGame.h"
#include "cloud/backend/BackendSetting.h"
#include "cloud/backend/IMinSupportedGameVersion.h"
#include "cloud/connectivity/IConnectivity.h"
#include "core/FeatureFlag.h"
#include "userdata/time/ITimeServer.h"
#include "web/TestServer.h"

namespace Corvane {
namespace {

using Response = TestServer::Response;

// Cached copies from Dated, which works because declarators of one declaration are initialized
// from left to right.
const std::vector<eng::WebHeader> Dated = {{"Date", "Thu, 02 May 2024 08:00:00 GMT"}},
                                  Cached = {Dated.front(), {"Age", "3600"}};

std::string ToText(eng::Int3 version)
{
    // A part that was not given shows as -1, so "1.2" becomes 1.2.-1.
    return std::to_string(version.x) + "." + std::to_string(version.y) + "." + std::to_string(version.z);
}

TEST(Bootstrap, TakesWhatTheBackendSaysOrWhatItSaidLast)
{
    struct Case {
        const char* Why;
        Response Answer;
        // A 503, an answer without a date and a broken one are tried 11 times. A dated 403 or 404
        // is final at once.
        size_t Attempts;
        bool IsOn, HasTime;
        const char* Version;
    };
    // The first case finds nothing stored and gets 0.0.0. The second stores version 1.2 with the
    // flag on, which the next five still expect, whether or not their own answer brings it. The
    // last two replace it.
    const Case cases[] = {
        {"no answer is stored yet", {503}, 11, false, false, "0.0.0"},
        {"names in any case", {200, R"({"minSupportedVersion": "1.2", "featureFlags": {"x": true}})", Dated},
            1, true, true, "1.2.-1"},
        {"nothing for this game: the last one holds", {404, "", Dated}, 1, true, true, "1.2.-1"},
        {"out of a cache: it tells the time of then",
            {200, R"({"minSupportedVersion": "1.2", "featureFlags": {"x": true}})", Cached}, 1, true, false,
            "1.2.-1"},
        {"it refuses us, and would again", {403, "", Dated}, 1, true, false, "1.2.-1"},
        {"no date: something stands between us", {200, "{}"}, 11, true, false, "1.2.-1"},
        {"half an answer", {200, R"({"minSupp)", Dated}, 11, true, false, "1.2.-1"},
        {"a flag is switched off",
            {200, R"({"MinSupportedVersion": "2.0.5.7", "FeatureFlags": {"x": false}})", Dated}, 1, false,
            true, "2.0.5"},
        {"a version that is none", {200, R"({"MinSupportedVersion": "soon"})", Dated}, 1, false, true,
            "0.0.0"},
    };
    const TemporaryFolder kept; // from one start to the next
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TestServer server;
        server.On("GET /v1/projects/bf/bootstrap", [&c](const auto&) { return c.Answer; });
        TestGame game;
        if (std::filesystem::exists(kept.Path() + "/BootstrapConfig.json"))
            std::filesystem::copy(
                kept.Path() + "/BootstrapConfig.json", game.Folder.Path() + "/BootstrapConfig.json");
        // The address has to be set before the services below ask for the first time.
        auto& backend = game.Settings<BackendSetting>();
        backend.m_Hostname = server.Host();
        backend.m_Port = server.Port();
        const auto time = game.Run(game.Context.Service<ITimeServer>().GetServerTime());
        EXPECT_EQ(time.has_value(), c.HasTime);
        EXPECT_EQ(server.Requests().size(), c.Attempts);
        EXPECT_EQ(FeatureFlag::IsOn("x"), c.IsOn);
        EXPECT_EQ(
            ToText(game.Context.Service<IMinSupportedGameVersion>().GetMinSupportedGameVersion()), c.Version);
        const OnlineStatus status
            = game.Run(game.Context.Service<IInitialConnectivityProvider>().InitialOnlineStatus());
        // Without a server time the status is Unknown and not Offline, even though in some cases
        // the server did answer.
        EXPECT_EQ(status, c.HasTime ? OnlineStatus::Online : OnlineStatus::Unknown);
        if (eng::dataFiles().exists("BootstrapConfig.json")) // once it is written
            std::filesystem::copy(game.Folder.Path() + "/BootstrapConfig.json",
                kept.Path() + "/BootstrapConfig.json", std::filesystem::copy_options::overwrite_existing);
    }
}

} // namespace
} // namespace Corvane
