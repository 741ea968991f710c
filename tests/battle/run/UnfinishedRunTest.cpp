/*
 * Plays a stage, closes the game in the middle of the battle and opens it again, to see what the
 * player gets back. StagePlayer drives the game: Begin takes the energy, CloseGame and OpenGame
 * make a restart, and WaitForFirstScenery comes before the counts are read. These are compared
 * with counts taken before Begin, and a second restart must change nothing more. EnergyDeeds
 * listens to the deeds meanwhile.
 */
#include "battle/run/StagePlayer.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/Deeds.h"
#include "shop/IPurchaseService.h"

namespace Corvane {
namespace {

/// What quests and awards count.
struct EnergyDeeds {
    int Spent = 0, Earned = 0;
    // Deeds about other items are ignored; an energy deed that is neither ItemSpent nor ItemEarned
    // adds 0 to both sums.
    void Hear(const Deed& deed)
    {
        if (deed.Subject != SettingsManager::Get<ItemSettingsCollection>()->EnergyID.GetGuid())
            return;
        Spent += deed.Kind == DeedKind::ItemSpent ? deed.Count : 0;
        Earned += deed.Kind == DeedKind::ItemEarned ? deed.Count : 0;
    }
};

TEST(UnfinishedRun, GivesItsPriceBackOnlyFromItsBeginning)
{
    struct Case {
        const char* Why;
        int Wave; // in which the game is closed
        double HurtShare; // of the wall
        bool ComesBack;
    };
    for (const Case& c : {Case{"most of the wall stands", 1, 0.45, true},
             {"most of it is gone", 1, 0.55, false}, {"the first wave's kills count", 2, 0, false}}) {
        SCOPED_TRACE(c.Why);
        StagePlayer player;
        player.PlayWithoutCards();
        const int energy = player.Energy();
        EnergyDeeds deeds;
        // The subscription holds the address of a local, so it has to end before deeds goes out of
        // scope with this pass.
        Messages::Subscribe(DEED_DONE, {&deeds, &EnergyDeeds::Hear});
        player.Begin();
        const int left = player.Energy();
        EXPECT_LT(left, energy);
        player.WaitUntil(
            [&] {
                player.Aim();
                return player.Run().GetWaveNumber() == c.Wave;
            },
            "the wave", 120);
        // 0.45 and 0.55 lie on either side of the half from which a run is nearly lost.
        player.HurtWall(c.HurtShare);
        EXPECT_EQ(player.Run().IsNearlyLost(), c.HurtShare > 0.5);
        eng::App::current().setPaused(true); // nobody can close it before it has gone to the background
        for (int start = 0; start < 2; ++start) { // once
            player.CloseGame();
            player.OpenGame();
            player.WaitForFirstScenery();
            EXPECT_EQ(player.Energy(), c.ComesBack ? energy : left);
            // A price that comes back leaves both sums at 0: it counts neither as spent nor as
            // earned.
            EXPECT_EQ(deeds.Spent, c.ComesBack ? 0 : energy - left);
            EXPECT_EQ(deeds.Earned, 0);
        }
        Messages::Unsubscribe(DEED_DONE, {&deeds, &EnergyDeeds::Hear});
    }
}

TEST(UnfinishedRun, GivesBackWhatWasBoughtForItsBattleButNotWhatStays)
{
    StagePlayer player;
    player.PlayWithoutCards();
    const auto gems = [] { return Named<ItemSettingsID>("Items/Currencies/Gems"); };
    // Looked up on each call, so nothing from before a restart is held on to.
    const auto count = [&] { return player.Service<IInventoryController>().GetItemsCountByID(gems()); };
    player.Service<IInventoryController>().ClaimReward({{gems(), 1000}});
    const int before = count(), energy = player.Energy();
    player.Begin();
    for (const char* name : {"All Cards", "New Cards", "Energy"}) {
        const auto product = Named<ShopProductSettingsId>(std::string("Shop/Products/") + name);
        auto& shop = player.Service<IPurchaseService>();
        player.WaitFor(shop.ProcessPurchase(product, shop.GetPriceInfo(product)));
    }
    EXPECT_EQ(count(), before - 60 - 10 - 20);
    for (int start = 0; start < 2; ++start) { // once
        player.CloseGame();
        player.OpenGame();
        player.WaitForFirstScenery();
        // 60 + 10 gems come back with the battle. The other 20 stay spent, and the 15 energy stay
        // on top of what Begin had taken.
        EXPECT_EQ(count(), before - 20);
        EXPECT_EQ(player.Energy(), energy + 15);
    }
}

} // namespace
} // namespace Corvane
