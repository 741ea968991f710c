#include "castle/buildings/ResourcesSystemService.h"
#include "castle/raid/RaidData.h"
#include "castle/wall/WallData.h"
#include "cloud/CloudServer.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassUserData.h"
#include "offers/passes/DailyRewardPassService.h"
#include "play/Player.h"
#include "quests/UserLevelSettings.h"
#include "shop/IPurchaseService.h"
#include "shop/deals/DealShopSystem.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

using eng::DateTime;
using eng::TimeSpan;

/// The first start is without a net, in May 2024 by the device's clock. Then the net tells the right time.
TEST(Clock, ThatWasAYearAheadTakesNoDayFromThePlayer)
{
    const auto gift = [] { return Named<ShopProductSettingsId>("Shop/Goods/Daily Gift"); };
    const TemporaryFolder folder;
    CloudServer server;
    server.Join(folder.Path(), "anna-of-the-wall");
    server.On("GET /v1/projects/bf/bootstrap", [](const auto&) {
        return TestServer::Response{200, "{}", {{"Date", "Wed, 03 May 2023 12:00:00 GMT"}}};
    });
    {
        Player player(Player::Phone{.SaveFolder = folder.Path()});
        player.WaitForFirstScenery();
        player.HasWon(25);
        player.Wait(3);
        eng::detach(player.Service<IPurchaseService>().BuyShopProduct(gift()));
        player.Wait(3);
        EXPECT_FALSE(player.Service<IPurchaseService>().CanBuyProduct(gift()).Tier);
    }
    Player player(Player::Phone{.SaveFolder = folder.Path(),
        .Reach = eng::Reach::ThisMachine,
        .BeforeFrame = &TestServer::LetAnswersCome});
    player.WaitForFirstScenery();
    auto& time = player.Service<ITimeService>();
    auto& pass = player.Service<DailyRewardPassService>();
    ASSERT_EQ(time.UtcNow().year(), 2023);
    EXPECT_FALSE(player.Service<IPurchaseService>().CanBuyProduct(gift()).Tier) << "nothing is gained either";
    player.Wait(6);
    for (int day = 1; day <= 3; ++day) {
        SCOPED_TRACE(day);
        time.SetServerTimeUtc(time.UtcNow() + TimeSpan::ofDays(1));
        player.Wait(6);
        EXPECT_TRUE(player.Service<IPurchaseService>().CanBuyProduct(gift()).Tier);
        EXPECT_TRUE(pass.IsRewardReadyToClaim());
        for (size_t tier = 0; tier < 28; ++tier)
            if (pass.GetTierState(tier) == DailyRewardPassTierState::SignIn)
                pass.TakeTier(tier);
        EXPECT_GT(player.Context().UserData<WallData>().m_Stores.Coins, 0) << "the castle's coins";
    }
}

TEST(Clock, ThatRanAheadDelaysNothing)
{
    Player player;
    player.WaitForFirstScenery();
    player.HasWon(25);
    player.Wait(3);
    const DependencyLocator& saved = player.Context().UserData();
    auto& common = *saved.Require<CommonData>();
    auto& merchants = player.Service<DealShopSystem>();
    const auto merchant = Named<DealShopSettingId>("DealShop/Merchant");
    merchants.UpdateSystem(merchant);
    auto& buildings = player.Service<ResourcesSystemService>();
    const auto mine = Named<ResourcesVendorSettingId>("ResourcesVendor/Vendors/Stardust Mine");
    player.Service<IInventoryController>().ClaimReward(
        {mine->m_BuildCost, {SettingsManager::Get<UserLevelSettings>()->m_XpItem, 5000}});
    ASSERT_TRUE(buildings.BuildVendor(mine));
    std::vector<std::pair<std::string, DateTime*>> times{
        {"raids", &saved.Require<RaidData>()->m_FreeResetTimer},
        {"the castle's coins", &saved.Require<WallData>()->m_NextCoinTime},
        {"the merchant", &saved.Require<DealShopUserData>()->ChangeSystem(merchant).m_EndTime},
        {"the mine", &const_cast<ResourceVendorData&>(buildings.GetVendor(mine)).m_TimeLeft},
        {"the season", &saved.Require<BattlePassUserData>()->m_Vendors.at(0).ResetTime},
    };
    std::vector<DateTime> right;
    for (const auto& [name, time] : times) {
        right.push_back(*time);
        *time = *time + TimeSpan::ofDays(400);
    }
    RefineCrystal crystal = common.GetRefineCrystal();
    crystal.IsReady = false;
    crystal.Next = crystal.ChargesNext = player.Service<ITimeService>().UtcNow() + TimeSpan::ofDays(400);
    common.SetRefineCrystal(crystal);
    FriendInviteWindow invitation = common.GetFriendInvite();
    const DateTime endOfInvitation = invitation.End;
    invitation.End = invitation.End + TimeSpan::ofDays(400);
    common.SetFriendInvite(invitation);

    player.Wait(3);
    merchants.UpdateSystem(merchant);
    for (size_t i = 0; i < times.size(); ++i)
        EXPECT_LE(*times[i].second, right[i] + TimeSpan::ofDays(1)) << times[i].first;
    const DateTime soon = player.Service<ITimeService>().UtcNow() + TimeSpan::ofDays(8);
    EXPECT_LT(common.GetRefineCrystal().Next, soon);
    EXPECT_LT(common.GetRefineCrystal().ChargesNext, soon);
    EXPECT_EQ(common.GetFriendInvite().End, endOfInvitation);
}

} // namespace
} // namespace Corvane
