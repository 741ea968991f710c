#include "play/Player.h"

#include "inventory/IInventoryController.h"
#include "settings/items/ItemSettingsCollection.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopCommonSetting.h"
#include "shop/ShopUserData.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// A player at the hub who wants to be asked before each purchase, and shown what it brought.
struct PlayShop : testing::Test {
    Player player;
    const ShopProductSettingsId energy = Named("Shop/Products/Energy");
    const ItemSettingsCollection& items = *SettingsManager::Get<ItemSettingsCollection>();

    static ShopProductSettingsId Named(std::string_view path)
    {
        ShopProductSettingsId id;
        id.setText(path);
        return id;
    }
    void SetUp() override
    {
        auto& product = const_cast<ShopProductSettings&>(*energy.GetSettings());
        product.m_ShowConfirmation = product.m_ShowRewardScreen = true;
        player.Root->GetContext().UserData().Require<ShopUserData>()->SetConfirmation(true);
        const_cast<ShopCommonSetting&>(*SettingsManager::Get<ShopCommonSetting>())
            .BuyProductConfirmationScreen.setText("Sceneries/Confirm");
    }
    void ComeTo(const char* scenery)
    {
        player.WaitUntil(
            [&] {
                return player.Scenery() == scenery && player.Service<ISceneryService>().IsTopSceneryReady();
            },
            scenery);
        player.Wait(0.5);
    }
    eng::Task<PurchaseStatus> Buy() { return player.Service<IPurchaseService>().BuyShopProduct(energy); }
    int Energy() { return player.Service<IInventoryController>().GetItemsCountByID(items.EnergyID); }
};

TEST_F(PlayShop, ClosingTheQuestionBuysNothing)
{
    const int before = Energy();
    const eng::Task<PurchaseStatus> purchase = Buy();
    ComeTo("Confirm");
    player.Tap("Close");
    EXPECT_EQ(player.WaitFor(purchase), PurchaseStatus::None);
    ComeTo("Hub");
    EXPECT_EQ(Energy(), before);
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, ShowsWhatWasBought)
{
    player.Root->GetContext().UserData().Require<ShopUserData>()->SetConfirmation(false);
    const int before = Energy();
    const eng::Task<PurchaseStatus> purchase = Buy();
    ComeTo("Goods");
    EXPECT_TRUE(player.Sees("15"));
    EXPECT_EQ(Energy(), before + 15) << "it's the player's before the screen shows it";
    player.Tap("All right");
    EXPECT_EQ(player.WaitFor(purchase), PurchaseStatus::Success);
    ComeTo("Hub");
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
