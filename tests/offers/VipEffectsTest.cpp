#include "battle/run/GameService.h"
#include "castle/buildings/ResourcesSystemService.h"
#include "castle/raid/RaidService.h"
#include "castle/wall/CastleSkinService.h"
#include "designer/GameData.h"
#include "events/arena/ArenaService.h"
#include "inventory/EnergyService.h"
#include "inventory/IInventoryController.h"
#include "offers/vip/VipSystemService.h"
#include "play/Player.h"

namespace Corvane {
namespace {

/// What the passes promise on the page that sells them.
TEST(VipEffects, AreThoseOfThePage)
{
    Player player;
    player.HasWon(10);
    auto& game = player.Service<GameService>();
    const auto speed = [&] {
        game.StartGameplay(false);
        const float fastest = game.CurrentGameSpeed();
        game.EndGameplay();
        return fastest;
    };
    const auto income
        = [&] { return player.Service<CastleSkinService>().Income().GetResourceData(IncomeKind::Coins); };
    const auto tavern = [&] {
        return player.Service<ResourcesSystemService>()
            .GetVendorResource(Named<ResourcesVendorSettingId>("ResourcesVendor/Vendors/Tavern"))
            .Count;
    };
    const auto cheapRaids = [&] {
        auto& raids = player.Service<RaidService>();
        return raids.GetCurrentRaidShopProduct(raids.GetRaidStage())->m_PriceTiers.front().Data.BuyCount;
    };
    const auto get = [&](const char* pass) {
        const auto item = Named<ItemSettingsID>(std::string("Items/VIPSystem/Passes/") + pass);
        player.Service<IInventoryController>().ClaimReward({{item, 1}});
        player.Wait(0.1);
    };

    const float slow = speed();
    const int few = cheapRaids();
    game.StartGameplay(false);
    EXPECT_TRUE(game.FastForward()) << "most have chosen a speed before";
    game.EndGameplay();
    get("Herald");
    EXPECT_GT(speed(), slow);
    const auto herald = Named<VipPassSettingId>("Items/VIPSystem/Passes/Herald");
    EXPECT_EQ(speed(), herald->m_FeatureValues[0]) << "also where nobody has won before";
    const auto& energy = player.Service<EnergyService>();
    EXPECT_EQ(energy.GetMaxEnergy(), 50);
    EXPECT_TRUE(player.Sees(std::to_string(energy.GetEnergyCount()) + "/50")) << "at once";
    EXPECT_GT(cheapRaids(), few);

    const CastleResourceWidgetData before = income();
    const int tickets = player.Service<ArenaService>().GetCurrentCapacity();
    get("Treasurer");
    EXPECT_EQ(income().CurrentRate, (before.CurrentRate * 5 + 3) / 4) << "a quarter more";
    EXPECT_EQ(income().MaxCapacity, income().CurrentRate * 12) << "half a day";
    EXPECT_EQ(player.Service<ArenaService>().GetCurrentCapacity(), tickets + 2);
    const CastleResourceWidgetData now = income();
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Coins"), 120}});
    ASSERT_TRUE(player.Service<CastleSkinService>().UpgradeCastle());
    EXPECT_EQ(income().CurrentRate, now.CurrentRate + now.NextRate) << "as the castle's page promised";

    const int meal = tavern();
    get("Steward");
    EXPECT_EQ(tavern(), (meal * 5 + 3) / 4);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
