#include "Pictures.h"
#include "desktop/SimulatedPackStore.h"
#include "play/Player.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

/// Somebody on the road, whose game lacks a part.
struct Traveller {
    Traveller()
    {
        SettingsManager::BeforeInitialize().add(&Change);
        Game.emplace(Player::Phone());
        Game->WaitUntil([this] { return Game->Sees("Download"); }, "the question");
    }
    ~Traveller() { SettingsManager::BeforeInitialize().remove(&Change); }
    static void Change(SettingObject& settings)
    {
        auto* store = dynamic_cast<SimulatedPacksSetting*>(&settings);
        if (!store)
            return;
        store->Packs.resize(1);
        store->Packs.front().Name = "castles";
        store->IsMobile = true;
    }
    std::optional<Player> Game;
};

TEST(Content, ComesOverMobileDataOnlyIfThePlayerWantsThat)
{
    Traveller traveller;
    Player& player = *traveller.Game;
    player.Wait(20);
    EXPECT_TRUE(player.Sees("Download"));
    player.Tap("Wait");
    player.Wait(20);
    EXPECT_FALSE(player.Sees("Download"));
    eng::App::current().focused.tell(true);
    player.WaitUntil([&] { return player.Sees("Download"); }, "the question again");
    player.Tap("Download");
    player.WaitForFirstScenery();
    EXPECT_EQ(player.Scenery(), "Hub");
}

const pictures::Moments All{
    {"screen-mobile-data", [](const auto& file) { Traveller().Game->TakePicture(file); }}};

} // namespace
} // namespace Corvane
