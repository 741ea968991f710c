#include "TestGame.h"

#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/vip/VipStatusService.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(VipStatus, BringsItsGemsOnTheLastDayToo)
{
    TestGame game;
    const ItemSettingsID gems(game.Add<CurrencySettings>("gems"));
    auto& letter = game.Add<ShopProductSettings>("letter");
    letter.m_PriceTiers.emplace_back().Data = {static_cast<int>(PriceType::Free), 0, 1, 0};
    letter.ItemRewards = letter.ActivateVIPStatus = true;
    letter.Rewards = {{gems, 5}};
    letter.VipTime = eng::TimeSpan::ofDays(2);
    game.Settings<VipStatusSettings>().ShopProductId = ShopProductSettingsId(letter);
    auto& status = game.Service<VipStatusService>();
    auto& time = game.Service<ITimeService>();
    EXPECT_EQ(game.Run(game.Service<IPurchaseService>().BuyShopProduct(letter)), PurchaseStatus::Success);
    for (const int gemsOfDay : {5, 10, 15, 15}) { // the first ones come with the purchase
        for (int visit = 0; visit < 2; ++visit)
            status.ClaimTodaysReward();
        EXPECT_EQ(game.Service<IInventoryController>().GetItemsCountByID(gems), gemsOfDay);
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(1));
    }
}

} // namespace
} // namespace Corvane
