#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "engine/data/DescribedJson.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassService.h"
#include "offers/passes/DailyRewardPassService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "offers/vip/VipSystemService.h"
#include "play/Player.h"
#include "shop/IPurchaseService.h"
#include "userdata/LocalSave.h"

namespace Corvane {
namespace {

/// What players have, and what tells that they have taken it.
std::string StateOf(const DependencyLocator& modules)
{
    std::string text;
    for (const DataModule* module : modules.GetAll<DataModule>()) {
        const std::string key(module->Slot().Key);
        if (key.ends_with("Inv") || key == "BattlePass" || key == "DRP" || key == "VipData"
            || key == "UniqueOfferUserData" || key == "SOData" || key == "PurchRec" || key == "Shop")
            text += key + eng::toJson(*module, {.savedOnly = true}).toText() + "\n";
    }
    return text;
}

struct Buyer : Player {
    Buyer()
    {
        HasWon(12);
        Wait(4); // until the store is open
        dynamic_cast<SimulatedStore&>(Service<IBillingService>()).Mood = {.AsksPlayer = false, .Delay = 0};
    }
    std::string Living() const { return StateOf(Context().UserData()); }
    static std::string Saved()
    {
        UserDocument document;
        document.Read(LocalSave().Read().value());
        document.Load(nullptr);
        return StateOf(document.GetLocator());
    }
    void Pay(const char* name)
    {
        const auto product = Named<ShopProductSettingsId>(std::string("Shop/") + name);
        auto& shop = Service<IPurchaseService>();
        EXPECT_EQ(WaitFor(shop.ProcessPurchase(product, shop.GetPriceInfo(product))).Status,
            PurchaseStatus::Success);
    }
};

/// Killed at any moment, the game has both, or neither: what was taken, and the mark that it was.
TEST(Offers, AreSavedStepByStep)
{
    Buyer player;
    const auto take = [&](const char* what, const std::function<RewardInfo()>& claim) {
        SCOPED_TRACE(what);
        player.Wait(0.2);
        const std::string before = player.Living();
        ASSERT_EQ(Buyer::Saved(), before);
        EXPECT_FALSE(claim().Rewards.empty());
        EXPECT_EQ(Buyer::Saved(), before) << "nothing is written by halves";
        player.Wait(0.06);
        EXPECT_NE(player.Living(), before);
        EXPECT_EQ(Buyer::Saved(), player.Living());
        EXPECT_TRUE(claim().Rewards.empty()) << "once";
    };
    const auto season = Named<BattlePassVendorSettingId>("BattlePass/Vendors/Seasons");
    take("the season", [&] {
        return player.Service<BattlePassService>().ClaimReward(
            season, Named<BattlePassSettingId>("BattlePass/Passes/Free"), 0);
    });
    player.Pay("Offers/Royal Season");
    take("its royal side", [&] {
        return player.Service<BattlePassService>().ClaimReward(
            season, Named<BattlePassSettingId>("BattlePass/Passes/Royal"), 0);
    });
    player.Pay("Offers/Treasurer Pass");
    take("the treasurer", [&] {
        return player.Service<VipSystemService>().ClaimReward(
            Named<VipPassSettingId>("Items/VIPSystem/Passes/Treasurer"));
    });
    for (const char* offer : {"Merchant's Favour", "Thanks"})
        take(offer, [&] {
            return player.Service<SpendingRewardsService>().ClaimReward(
                Named<UniqueOffersTypeSettingId>(std::string("SpendingRewards/") + offer), 0);
        });
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
