#include "Pictures.h"
#include "cards/screens/CardItem.h"
#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassService.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "offers/vip/VipSystemService.h"
#include "play/Player.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct Look {
    const char* Scenery = "";
    const char *Offer = nullptr, *Reward = nullptr;
};

/// A player in the middle of the journey, on a day with three offers.
void Draw(const std::filesystem::path& file, const Look& look)
{
    Player player;
    auto& sceneries = player.Service<ISceneryService>();
    player.Wait(3); // until the platform's store is open
    player.HasWon(12);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Day Medals"), 640}});
    auto& offers = player.Service<SpecialOfferService>();
    for (const char* name : {"Log Days", "Market Day", "Three Gifts", look.Offer ? look.Offer : "Log Days"})
        if (const auto offer = Named<SpecialOfferSettingID>(std::string("SpecialOffer/") + name);
            offers.CanAddOffer(offer))
            offers.StartNewOfferNow(offer);
    player.Wait(1);
    if (look.Offer)
        eng::detach(
            offers.ShowOffer(Named<SpecialOfferSettingID>(std::string("SpecialOffer/") + look.Offer)));
    else if (look.Reward)
        eng::detach(player.Service<SpendingRewardsService>().DisplayAnnouncement(
            Named<UniqueOffersTypeSettingId>(std::string("SpendingRewards/") + look.Reward)));
    else
        sceneries.Show(Named<ScenerySettingId>("Sceneries/" + std::string(look.Scenery)));
    player.Wait(2);
    player.TakePicture(file);
}

/// The morning after somebody bought them.
void DrawPasses(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(12);
    for (const char* pass : {"Herald", "Treasurer"})
        player.Service<IInventoryController>().ClaimReward(
            {{Named<ItemSettingsID>(std::string("Items/VIPSystem/Passes/") + pass)}});
    player.Wait(1);
    player.Service<VipSystemService>().ClaimReward(Named<VipPassSettingId>("Items/VIPSystem/Passes/Herald"));
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Vip"));
    player.Wait(2);
    player.TakePicture(file);
}

/// The first gift is claimed, the next one wants another purchase.
void DrawSecondGift(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(13);
    player.Wait(4);
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood = {.AsksPlayer = false, .Delay = 0};
    auto& shop = player.Service<IPurchaseService>();
    const auto product = Named<ShopProductSettingsId>("Shop/Goods/Heap of Gems");
    player.WaitFor(shop.ProcessPurchase(product, shop.GetPriceInfo(product)));
    const auto favour = Named<UniqueOffersTypeSettingId>("SpendingRewards/Merchant's Favour");
    player.Service<SpendingRewardsService>().ClaimReward(favour, 0);
    eng::detach(player.Service<SpendingRewardsService>().DisplayAnnouncement(favour));
    player.Wait(2);
    player.TakePicture(file);
}

/// It is there from the month's first Friday on.
void DrawRace(const std::filesystem::path& file)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 2, 6, 12});
    player.HasWon(12);
    player.Wait(3);
    eng::detach(player.Service<SpendingRewardsService>().DisplayAnnouncement(
        Named<UniqueOffersTypeSettingId>("SpendingRewards/Gem Race")));
    player.Wait(2);
    player.TakePicture(file);
}

/// A hero whose cards are on offer.
void DrawCardOnOffer(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(12);
    player.Service<SpecialOfferService>().StartNewOfferNow(
        Named<SpecialOfferSettingID>("SpecialOffer/Log Days"));
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/UnitCard"),
        {CardItem(Named<UnitSettingId>("Items/Units/Lumberjack"))});
    player.Wait(2);
    player.TakePicture(file);
}

void DrawClaimedSeason(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(12);
    const auto vendor = Named<BattlePassVendorSettingId>("BattlePass/Vendors/Seasons");
    ItemList items{{Named<ItemSettingsID>("Items/Currencies/Day Medals"), 640}};
    for (const BattlePassSettingId& pass : vendor->m_BattlePasses)
        if (!pass->m_UnlockItem.IsEmpty())
            items.emplace_back(pass->m_UnlockItem);
    player.Service<IInventoryController>().ClaimReward(items);
    player.Wait(2);
    player.Service<BattlePassService>().ClaimAllRewards(vendor);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/BattlePass"));
    player.Wait(2);
    player.TakePicture(file);
}

/// The dungeon has one of its own.
void DrawDepthsSeason(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(16);
    for (int floor = 1; floor <= 37; ++floor)
        Messages::Publish(DEED_DONE, Deed{DeedKind::DungeonFloorWon});
    player.Wait(1);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/BattlePass"));
    player.ComeTo("BattlePass");
    player.Tap("Hollow Depths");
    player.Wait(2);
    player.TakePicture(file);
}

const pictures::Moments All{
    {"offers-pass-depths", DrawDepthsSeason},
    {"offers-favour-second", DrawSecondGift},
    {"offers-card", DrawCardOnOffer},
    {"offers-pass-claimed", DrawClaimedSeason},
    {"offers-hub", [](const auto& file) { Draw(file, {"Hub"}); }},
    {"offers-shop", [](const auto& file) { Draw(file, {"Shop"}); }},
    {"offers-all", [](const auto& file) { Draw(file, {"Offers"}); }},
    {"offers-log", [](const auto& file) { Draw(file, {.Offer = "Log Days"}); }},
    {"offers-market", [](const auto& file) { Draw(file, {.Offer = "Market Day"}); }},
    {"offers-share", [](const auto& file) { Draw(file, {.Offer = "Siege Wagon"}); }},
    {"offers-chain", [](const auto& file) { Draw(file, {.Offer = "Three Gifts"}); }},
    {"offers-piggy", [](const auto& file) { Draw(file, {.Reward = "Piggy Bank"}); }},
    {"offers-favour", [](const auto& file) { Draw(file, {.Reward = "Merchant's Favour"}); }},
    {"offers-race", DrawRace},
    {"offers-thanks", [](const auto& file) { Draw(file, {.Reward = "Thanks"}); }},
    {"offers-pass", [](const auto& file) { Draw(file, {"BattlePass"}); }},
    {"offers-week", [](const auto& file) { Draw(file, {"Week"}); }},
    {"offers-vip", [](const auto& file) { Draw(file, {"Vip"}); }},
    {"offers-vip-held", DrawPasses},
    {"offers-friend", [](const auto& file) { Draw(file, {"InviteFriend"}); }},
};

} // namespace
} // namespace Corvane
