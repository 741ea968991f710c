#include "TestGame.h"

#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"

namespace Corvane {
namespace {

TEST(ShopService, AShopThatHasOpenedStaysOpen)
{
    TestGame game;
    auto& condition = game.Settings<ShopCommonSetting>().ShopUnlockedCondition;
    condition = std::make_unique<FalseCondition>();
    auto& shop = game.Service<IShopService>();
    EXPECT_FALSE(shop.IsShopOpened());
    condition = std::make_unique<TrueCondition>();
    EXPECT_TRUE(shop.IsShopOpened());
    game.Advance(4.5);
    condition = std::make_unique<FalseCondition>();
    EXPECT_TRUE(shop.IsShopOpened());
}

} // namespace
} // namespace Corvane
