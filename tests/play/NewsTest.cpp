#include "inbox/messages/MessageCenterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

TEST(PlayNews, ALetterComesWithAGift)
{
    Player player;
    player.HasWon(2);
    const auto coins = [&] {
        return player.Service<IInventoryController>().GetItemsCountByID(
            SettingsManager::Get<ItemSettingsCollection>()->CoinID);
    };
    player.WaitUntil([&] { return player.Sees("Gift by mail"); }, "the badge");
    player.Tap("Mail");
    player.ComeTo("Letter"); // the newest with a gift opens at once
    const int before = coins();
    player.Tap("Close");
    player.ComeTo("Messages");
    EXPECT_EQ(coins(), before) << "the gift waits";
    player.Tap("Welcome home");
    player.ComeTo("Letter");
    player.Tap("Take");
    player.ComeTo("Messages");
    EXPECT_EQ(coins(), before + 150);
    player.Tap("Welcome home");
    player.ComeTo("Letter");
    EXPECT_FALSE(player.Sees("Take")) << "there is nothing more in it";
    player.Tap("Close");
    player.ComeTo("Messages");
    player.Tap("Back");
    player.ComeTo("Hub");
    player.Wait(1.5);
    const auto& letters = player.Service<MessageCenterService>();
    EXPECT_EQ(player.Sees("Mail news") || player.Sees("Gift by mail"), letters.HasAnyNotification());
    EXPECT_FALSE(letters.IsNew(Named<MessageSettingId>("MessageCenter/Letters/Welcome")));
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Letter"));
    player.ComeTo("Letter");
    EXPECT_TRUE(player.Sees("Welcome home")) << "the newest, where a button names none";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayNews, ALetterWhoseOwnRowIsBrokenLooksLikeTheOthers)
{
    Player player;
    player.HasWon(2);
    const auto welcome = Named<MessageSettingId>("MessageCenter/Letters/Welcome");
    Change(welcome).OverviewItemTemplate = eng::AssetAddress("templates/none");
    player.Service<MessageCenterService>().Activate(welcome);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Messages"));
    player.ComeTo("Messages");
    player.Tap("Welcome home");
    player.ComeTo("Letter");
}

} // namespace
} // namespace Corvane
