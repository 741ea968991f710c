#include "TestGame.h"

#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(TestGame, HasTheRealServicesOnAnEmptySave)
{
    TestGame game;
    EXPECT_EQ(game.UserData<CommonData>().GetSessionCount(), 1);
    EXPECT_TRUE(game.Service<IInventoryController>().GetItems(ItemCategory::Currency).empty());

    const eng::DateTime start = game.Service<ITimeService>().UtcNow();
    game.Advance(60);
    EXPECT_EQ(game.Service<ITimeService>().UtcNow() - start, eng::TimeSpan::ofSeconds(60));
}

} // namespace
} // namespace Corvane
