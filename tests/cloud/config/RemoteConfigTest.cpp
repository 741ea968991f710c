/*
 * Checks that the stored id of the remote config survives a yes to analytics and is erased by a
 * no.
 */
#include "TestGame.h"
#include "ads/privacy/ConsentForm.h"
#include "engine/data/Preferences.h"
#include "platform/IPrivacyService.h"

namespace Corvane {
namespace {

TEST(RemoteConfig, ForgetsTheDeviceWithANo)
{
    constexpr std::string_view Instance = "Corvane.RemoteConfig.Instance";
    TestGame game;
    auto& privacy = game.Service<IPrivacyService>();
    const auto answer = [&](bool allowsAnalytics) {
        // Kept first, so that the startup step finds it; then the listeners are told.
        ConsentForm::Keep({.AllowsAnalytics = allowsAnalytics});
        game.Run(privacy.ResolveStartupAsync(game.Context));
        privacy.Changed.tell();
    };
    eng::Preferences::current().set(Instance, "what the cloud calls this device");
    // The yes comes first, to show that not just any answer erases the id.
    answer(true);
    EXPECT_TRUE(eng::Preferences::current().has(Instance));
    answer(false);
    EXPECT_FALSE(eng::Preferences::current().has(Instance));
}

} // namespace
} // namespace Corvane
