/*
 * Checks the marks on new items: which items get one, and what takes it away again. The first test
 * goes through the inventory, where claiming and consuming set and clear marks by themselves; the
 * second adds and removes entries directly.
 */
#include "inventory/badges/MiniNotificationService.h"

#include "TestGame.h"
#include "inventory/badges/MiniNotificationSettings.h"
#include "inventory/items/CurrencySettings.h"

namespace Corvane {
namespace {

TEST(MiniNotifications, MarkNewItemsUntilThePlayerHasLookedOrTheyAreGone)
{
    TestGame game;
    const ItemSettingsID letter(game.Add<CurrencySettings>("Letter").GetGuid());
    const ItemSettingsID coin(game.Add<CurrencySettings>("Coin").GetGuid());
    auto& kinds = game.Settings<MiniNotificationSettings>().m_MiniNotifications;
    kinds.resize(1);
    // Only letters belong to this kind, so the coins claimed along with them don't raise its
    // count.
    kinds[0].m_ID = 3;
    kinds[0].Items = {letter};
    auto& news = game.Service<MiniNotificationService>();
    auto& inventory = game.Service<IInventoryController>();

    // Uids come in the order of the rewards, so the first is the letter's.
    const int uid = inventory.ClaimReward({{letter, 2}, {coin, 5}}).RewardInventoryUids.front();
    EXPECT_EQ(news.HasMiniNotification(3), 1);
    EXPECT_TRUE(news.HasMiniNotification(3, uid));
    EXPECT_TRUE(news.HasNewInventoryItem(uid));
    news.RemoveNewItem(uid);
    EXPECT_EQ(news.HasMiniNotification(3), 0);
    inventory.ClaimReward({{letter, 1}});
    EXPECT_FALSE(news.HasNewInventoryItem(uid)) << "more of the same is no news";

    // Spends all 2 + 1 letters. The stack is gone, so the next letter is a new item and gets a
    // mark again.
    inventory.Consume({{letter, 3}});
    const int next = inventory.ClaimReward({{letter, 1}}).RewardInventoryUids.front();
    EXPECT_TRUE(news.HasNewInventoryItem(next));
    // Using up the item clears its mark, though the player never looked.
    inventory.Consume({{letter, 1}});
    EXPECT_EQ(news.HasMiniNotification(3), 0);
}

TEST(MiniNotifications, KeepEachThingOnce)
{
    TestGame game;
    game.Settings<MiniNotificationSettings>().m_MiniNotifications.resize(1);
    auto& news = game.Service<MiniNotificationService>();
    // 10 is added twice but kept once, which makes 2 entries; removing 12, which isn't there,
    // changes nothing.
    for (const int subId : {10, 10, 11})
        news.AddMiniNotification(0, subId);
    EXPECT_EQ(news.HasMiniNotification(0), 2);
    news.RemoveMiniNotification(0, 12);
    EXPECT_EQ(news.HasMiniNotification(0), 2);
    news.RemoveMiniNotificationAll(0);
    EXPECT_EQ(news.HasMiniNotification(0), 0);
}

} // namespace
} // namespace Corvane
