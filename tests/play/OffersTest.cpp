#include "offers/special/SpecialOfferService.h"
#include "play/GameData.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

TEST(PlayOffers, AVictoryOpensWhatPlayersHaveSeenComing)
{
    Player player;
    player.ComeTo("Hub");
    const auto isOffered = [&](const char* name) {
        return player.Service<SpecialOfferService>().IsOfferRunning(
            Named<SpecialOfferSettingID>(std::string("SpecialOffer/") + name));
    };
    const auto seesNext = [&](const char* name) {
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Offers"));
        player.ComeTo("Offers");
        const bool sees = player.Sees(std::string("Locked offer > ") + name);
        player.Tap("Back");
        player.ComeTo("Hub");
        return sees;
    };
    player.HasWon(4);
    EXPECT_FALSE(isOffered("Drummers Bag"));
    EXPECT_TRUE(seesNext("Drummer's Bag"));
    player.HasWon(5);
    EXPECT_TRUE(isOffered("Drummers Bag"));
    EXPECT_TRUE(seesNext("Quartermaster's Box"));
    player.HasWon(27);
    EXPECT_FALSE(isOffered("Quartermasters Box")) << "only the last victory counts";
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Offers"));
    player.ComeTo("Offers");
    EXPECT_FALSE(player.Sees("Locked offer")) << "there is none left";
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
