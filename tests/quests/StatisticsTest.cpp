/*
 * Sends one TestGame a short play session, as inventory changes and published messages, and then
 * reads the counters that StatisticsData keeps of it.
 */
#include "TestGame.h"

#include "battle/BattleMessages.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "castle/campaign/CampaignMessages.h"
#include "inventory/InventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/StatisticsData.h"

namespace Corvane {
namespace {

TEST(Statistics, CountWhatThePlayerDoes)
{
    TestGame game;
    const ItemSettingsID coins(game.Add<CurrencySettings>("coins"));
    // Coins are told from other items by this ID, so it is set before the first reward.
    game.Settings<ItemSettingsCollection>().CoinID = coins;
    IInventoryController& inventory = game.Service<InventoryController>();
    inventory.ClaimReward({{coins, 70}});
    // Earned coins are 70 + 5 = 75; what is consumed in between must leave that number alone.
    inventory.Consume({{coins, 30}});
    inventory.ClaimReward({{coins, 5}});
    Messages::Publish(BattleMessages::GameplayBattleCompleted, MatchData(), true, BattleCombatTotals{});
    for (int i = 0; i < 3; ++i)
        Messages::Publish(BattleMessages::ENEMY_KILLED, EnemySettingId(), 0, false);
    Messages::Publish(CampaignMessages::STAGE_CHEST_OPENED, StageClearRewardType::Second);
    game.Advance(25);

    const auto& statistics = game.UserData<StatisticsData>();
    using enum StatisticsCategory;
    EXPECT_EQ(statistics.GetData(COINS_EARNED), 75) << "spending doesn't count";
    EXPECT_EQ(statistics.GetData(BATTLE_WIN), 1);
    EXPECT_EQ(statistics.GetData(ENEMY_KILLED), 3);
    EXPECT_EQ(statistics.GetData(SILVER_CHEST), 1);
    EXPECT_EQ(statistics.GetData(BASIC_CHEST), 0);
    // After 25 seconds two full portions of ten are counted, so 20; the tolerance lets 15 to 25
    // pass.
    EXPECT_NEAR(statistics.GetData(PLAY_TIME), 20, 5) << "in portions of ten seconds";
    // This cast value gets -1, unlike a known category that still stands at 0.
    EXPECT_EQ(statistics.GetData(static_cast<StatisticsCategory>(11)), -1);
}

} // namespace
} // namespace Corvane
