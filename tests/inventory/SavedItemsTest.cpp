/*
 * Loads a damaged list of currencies and checks what the controller makes of it: two items share
 * an id, one entry is null and one has no settings. InitInventoryData sorts this out, and later
 * grants must respect the ids it has given.
 */
#include "Reports.h"
#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencyInventory.h"
#include "inventory/items/CurrencySettings.h"

namespace Corvane {
namespace {

/// Saved games outlive settings, and don't always come back as they were written.
TEST(SavedItems, EachHasAnIdOfItsOwnAndAKindThatThereIs)
{
    TestGame game;
    Reports reports;
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")}, gems{game.Add<CurrencySettings>("gems")},
        dust{game.Add<CurrencySettings>("dust")};
    const eng::Guid gone = eng::Guid::random();
    auto& controller = game.Service<InventoryController>();
    // Doubled braces are how the format string writes single ones.
    const auto item = [](const eng::Guid& kind, int uid, int count) {
        return eng::format(
            "{{\"Sid\":\"{0}\",\"ID\":{{\"x\":{1},\"y\":{2}}}}}", kind.toShortText(), uid, count);
    };
    auto& saved = game.UserData<CurrencyInventory>();
    eng::fromJson(eng::Json::parse("{\"m_Items\":[" + item(coins.GetGuid(), 0, 5) + ",null,"
                      + item(gems.GetGuid(), 0, 7) + "," + item(gone, 1, 3) + "]}"),
        saved);
    // Has to follow the reading of the JSON, as it works on the items that are in the user data by
    // then.
    controller.InitInventoryData(game.Context.UserData());

    const auto uid = [&](const ItemSettingsID& kind) { return controller.GetFirstItemByID(kind)->ItemUID(); };
    EXPECT_EQ(controller.GetItemsCountByID(coins, false), 5);
    EXPECT_EQ(controller.GetItemsCountByID(gems, false), 7);
    EXPECT_EQ(uid(coins), 0) << "the first one keeps it";
    // Not 1, because the item without settings still holds that id, even though it's hidden.
    EXPECT_EQ(uid(gems), 2);
    EXPECT_EQ(controller.GetItems(ItemCategory::Currency, false).size(), 2u) << "nobody sees the third";
    controller.ClaimReward({{dust, 1}}, {});
    // 0, 1 and 2 are taken, the hidden item's included.
    EXPECT_EQ(uid(dust), 3);
    EXPECT_NE(eng::toJson(saved).toText().find(gone.toShortText()), std::string::npos)
        << "designers may bring it back";
}

} // namespace
} // namespace Corvane
