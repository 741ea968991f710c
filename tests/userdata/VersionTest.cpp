#include "core/ZipHelper.h"
#include "engine/app/App.h"
#include "engine/data/Json.h"
#include "play/Player.h"
#include "shop/ShopUserData.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"
#include "userdata/time/ITimeService.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

struct Castle : Player {
    Castle()
        : Player(Phone{.Frame = 0.1})
    {
        WaitForFirstScenery();
    }
    eng::Json Saved()
    {
        eng::App::current().setPaused(true); // it saves
        Wait(0.2);
        eng::App::current().setPaused(false);
        return eng::Json::parse(LocalSave().Read().value());
    }
};

/// What has changed, for whoever breaks it.
std::string Difference(const eng::Json& before, const eng::Json& after)
{
    std::string text;
    for (const auto& [name, value] : after.members())
        if (value["D"].isText() && before[name] != value)
            text += name + ": " + ZipHelper::Decompress(value["D"].asText()) + "\n";
    return text;
}

TEST(SavedVersion, RisesWithWhatThePlayerDoesNotWithTime)
{
    Castle castle;
    castle.HasWon(25);
    castle.Wait(10);
    const auto lookAtShop = [&] { // which saves, and counts as nothing
        castle.Context().UserData<ShopUserData>().Save();
        castle.Wait(0.1);
        return castle.Saved();
    };
    eng::Json before = lookAtShop(); // all that was played is counted by now
    const auto expectSame = [&](const std::string& why) {
        const eng::Json now = lookAtShop();
        EXPECT_EQ(now["m_Ver"], before["m_Ver"]) << why << "\n" << Difference(before, now);
        before = now;
    };
    for (int minute = 1; minute <= 60; ++minute) {
        castle.Wait(60);
        expectSame("minute " + std::to_string(minute) + " in the hub");
    }
    auto& time = castle.Service<ITimeService>();
    for (int day = 1; day <= 10; ++day) {
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(1));
        castle.Wait(6);
        expectSame("day " + std::to_string(day));
    }
    for (int start = 1; start <= 3; ++start) {
        castle.CloseGame();
        castle.OpenGame();
        castle.WaitForFirstScenery();
        castle.Wait(10);
        expectSame("start " + std::to_string(start));
    }
    castle.HasWon(26);
    EXPECT_GT(castle.Saved()["m_Ver"].asInteger(), before["m_Ver"].asInteger());
}

} // namespace
} // namespace Corvane
