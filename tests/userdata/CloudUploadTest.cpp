/*
 * Sends a save to a cloud that holds another device's copy, which must be kept on this device
 * before it may be replaced. The callback throws while the disk counts as full, and until it
 * succeeds the cloud must hold the same text as before.
 */
#include "userdata/CloudUpload.h"

#include "PlayerFixture.h"
#include "cloud/account/GameServicesSetting.h"
#include "core/ICrashService.h"

namespace Corvane {
namespace {

TEST(CloudUpload, ReplacesNoCopyThatTheDeviceHadNoRoomFor)
{
    const Reports reports;
    TestGame game;
    game.Settings<GameServicesSetting>().m_LocalPlayer = "anna";
    game.Run(game.Service<IAuthenticateService>().Authenticate(true));
    TestCloud cloud;
    cloud.IsOnline = true;
    cloud.Copy = R"({"m_Ver": 1, "ANUID": "castle", "of": "the phone"})";
    const std::string theirs = cloud.Copy, ours = R"({"m_Ver": 2, "ANUID": "castle", "of": "the tablet"})";

    bool isDiskFull = true;
    // It gets the cloud's text unchanged, and a throw from it must stop the upload.
    const auto keep = [&](const std::string& copy) {
        EXPECT_EQ(copy, theirs);
        if (isDiskFull)
            throw eng::Error(eng::ErrorKind::InputOutput, "no room for it");
    };
    CloudUpload upload;
    upload.Setup({&cloud, &game.Service<IAuthenticateService>(), &game.Service<IFirebaseService>(),
                     &game.Service<ICrashService>()},
        {[](int) { }, keep});
    upload.LookFirst();
    const auto send = [&] {
        upload.Send({ours, 2, 0, "castle"});
        game.Advance(0.1);
        return cloud.Copy;
    };
    EXPECT_EQ(send(), theirs);
    // A look whose result couldn't be kept doesn't count as done.
    EXPECT_EQ(send(), theirs) << "though it was looked at before";
    EXPECT_TRUE(reports.tell("no room for it"));
    isDiskFull = false;
    EXPECT_EQ(send(), ours);
}

} // namespace
} // namespace Corvane
