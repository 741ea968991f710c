#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassService.h"
#include "offers/passes/DailyRewardPassService.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "offers/vip/VipStatusService.h"
#include "offers/vip/VipSystemService.h"
#include "play/Player.h"
#include "shop/IPurchaseService.h"
#include "shop/PurchasesRecordData.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

const char *const Seasons = "BattlePass/Vendors/Seasons", *const Free = "BattlePass/Passes/Free",
                  *const Royal = "BattlePass/Passes/Royal";

/// Somebody in the middle of the journey, who looks in every morning and evening and takes what is there.
class Regular {
public:
    explicit Regular(bool pays)
        : m_Pays(pays)
    {
        Phone.WaitForFirstScenery();
        Phone.HasWon(12);
        m_Monday = Phone.Service<ITimeService>().Now().date();
        while (m_Monday.weekday() != eng::Weekday::Monday)
            m_Monday = m_Monday + eng::TimeSpan::ofDays(1);
    }

    /// What was on offer each evening, a line for a week.
    std::string Live(int weeks)
    {
        std::string calendar;
        for (int day = 0; day < 7 * weeks; ++day) {
            const bool isAway = day >= 35 && day < 42; // a week of holidays
            if (day % 7 == 0)
                Restart();
            for (int hour = 8; hour < 24 && !isAway; hour += 12)
                Visit(m_Monday + eng::TimeSpan::ofDays(day) + eng::TimeSpan::ofHours(hour));
            calendar += isAway ? '-' : OnOffer();
            calendar += day % 7 == 6 ? "\n" : " ";
        }
        return calendar;
    }
    int Count(const std::string& what) const
    {
        const auto found = m_Counts.find(what);
        return found == m_Counts.end() ? 0 : found->second;
    }
    int Paid()
    {
        return static_cast<int>(
            Phone.Context().UserData().Require<PurchasesRecordData>()->GetPaidRecords().size());
    }

    Player Phone{HeadlessGame::Phone{.Frame = 0.04}};

private:
    template <class T> T& Service() { return Phone.Service<T>(); }
    SimulatedStore& Store() { return dynamic_cast<SimulatedStore&>(Service<IBillingService>()); }

    void Restart()
    {
        Phone.CloseGame();
        Phone.OpenGame();
        Phone.WaitForFirstScenery();
        LookAtRewards();
        Phone.Wait(4); // until the store is open
        Store().Mood = {.AsksPlayer = false, .Delay = 0};
    }
    void Visit(eng::DateTime local)
    {
        auto& time = Service<ITimeService>();
        time.SetServerTimeUtc(local - time.TimeZoneOffset());
        LookAtRewards();
        for (const char* way : {"Tabs > Cards", "Tabs > Home"}) { // as after a battle
            Phone.Tap(way);
            Phone.Wait(1);
            LookAtRewards();
        }
        EXPECT_EQ(Phone.Scenery(), "Hub") << "nothing covers the way to the next battle";
        Service<IInventoryController>().ClaimReward(
            {{Named<ItemSettingsID>("Items/Currencies/Day Medals"), 45}});
        if (m_Pays)
            GoShopping();
        TakeAll();
    }
    void LookAtRewards() // that are the player's already
    {
        for (int i = 0; i < 20; ++i) {
            const std::string scenery = Phone.Scenery();
            const bool isHoliday = scenery == "HolidayStart";
            const bool isBought = scenery == "Goods" || scenery == "Treasure";
            if (scenery != "Reward" && !isBought && !isHoliday)
                return;
            ++m_Counts["screen " + scenery];
            Phone.ComeTo(scenery); // wholly
            Phone.Tap(isHoliday ? "Close" : isBought ? "All right" : "Go on");
            Phone.Wait(1.5);
        }
    }

    void Take(const std::string& what, const RewardInfo& reward)
    {
        m_Counts[what] += !reward.Rewards.empty();
    }
    void TakeAll()
    {
        for (size_t day = 0; day < 7; ++day)
            if (Service<DailyRewardPassService>().GetTierState(day) != DailyRewardPassTierState::Buy)
                Take("day", Service<DailyRewardPassService>().TakeTier(day));
        const auto vendor = Named<BattlePassVendorSettingId>(Seasons);
        for (const char* pass : {Free, Royal})
            for (int level = 0; level <= 25; ++level)
                Take(pass,
                    Service<BattlePassService>().ClaimReward(
                        vendor, Named<BattlePassSettingId>(pass), level));
        for (const char* pass : {"Herald", "Treasurer"})
            Take(pass,
                Service<VipSystemService>().ClaimReward(
                    Named<VipPassSettingId>(std::string("Items/VIPSystem/Passes/") + pass)));
        for (const UniqueOffersTypeSettingId& offer : Service<SpendingRewardsService>().GetRunningOffers())
            for (size_t step = 0; step < 3; ++step)
                Take(offer->GetName(), Service<SpendingRewardsService>().ClaimReward(offer, step));
    }

    void GoShopping()
    {
        auto& offers = Service<SpecialOfferService>();
        for (const SpecialOfferData& offer : offers.GetRunningOffers())
            while (const auto running = offers.FindRunningOffer(offer.SpecialOffer())) {
                const ShopProductSettingsId product = running->GetCurrentProduct();
                if (product.IsEmpty() || !Buy(product))
                    break;
            }
        auto& spending = Service<SpendingRewardsService>();
        for (const UniqueOffersTypeSettingId& offer : spending.GetRunningOffers()) {
            const UniqueOfferData& data = *spending.GetOfferData(offer);
            if (const ShopProductSettingsId wanted = offer->GetWantedProduct(data); !wanted.IsEmpty())
                Buy(wanted);
            if (offer->GetName() == "Gem Race")
                Buy(Named<ShopProductSettingsId>("Shop/Goods/Heap of Gems"));
            for (size_t step = 0; step < offer->GetStepCount(data); ++step)
                if (const ShopProductSettingsId product = offer->GetStepProduct(data, step);
                    !product.IsEmpty()
                    && offer->GetStepState(data, step, Service<ITimeService>().Now())
                        == RewardState::ReadyToClaim)
                    Buy(product);
        }
        if (!Service<BattlePassService>().IsPassUnlocked(Named<BattlePassSettingId>(Royal)))
            Buy("Royal Season");
        if (!Service<VipSystemService>().IsSilverActive())
            Buy("Herald Pass");
        if (!Service<VipStatusService>().IsPlayerVip())
            Buy("Gem Letters");
    }
    bool Buy(const std::string& name) { return Buy(Named<ShopProductSettingsId>("Shop/Offers/" + name)); }
    bool Buy(const ShopProductSettingsId& product)
    {
        const auto purchase = Service<IPurchaseService>().BuyShopProduct(product);
        for (int i = 0; i < 20 && purchase.pending(); ++i) {
            Phone.Wait(0.5);
            LookAtRewards();
        }
        const bool isBought = !purchase.pending() && Phone.WaitFor(purchase) == PurchaseStatus::Success;
        m_Counts["bought " + product->GetName()] += isBought;
        EXPECT_TRUE(isBought) << product->GetName();
        return isBought;
    }

    char OnOffer()
    {
        const auto offers = Service<SpecialOfferService>().GetRunningOffers();
        EXPECT_LE(offers.size(), 1u) << "few offers, and never two at once";
        return offers.empty() ? '.' : offers.front().SpecialOffer()->GetName().front();
    }

    const bool m_Pays;
    eng::DateTime m_Monday; // the first one
    std::map<std::string, int> m_Counts;
};

/// Log Days, The Smith's Three, Market Day; a week on holidays.
const char* const Calendar = ". . . L L . .\n"
                             ". T T . . . .\n"
                             ". . . . . M M\n"
                             ". . . . . . .\n"
                             ". . . L L . .\n"
                             "- - - - - - -\n"
                             ". . . . . M M\n"
                             ". . . . . . .\n"
                             ". . . L L . .\n"
                             ". T T . . . .\n"
                             ". . . . . M M\n"
                             ". . . . . . .\n"
                             ". . . . . . .\n";
constexpr int Levels = 26, DaysThere = 12 * 7;

TEST(OfferMonths, GiveEverybodyTheWholeGame)
{
    Regular player(false);
    EXPECT_EQ(player.Live(13), Calendar);
    EXPECT_GT(player.Count(Free), 3 * Levels) << "three seasons whole, and some of the fourth";
    EXPECT_EQ(player.Count(Royal), 0);
    EXPECT_GE(player.Count("day"), DaysThere);
    EXPECT_EQ(player.Paid(), 0);
    EXPECT_EQ(player.Phone.Errors, "");
}

TEST(OfferMonths, DeliverWhatIsPaidFor)
{
    Regular player(true);
    player.Live(13);
    EXPECT_GT(player.Count(Royal), 3 * Levels);
    EXPECT_EQ(player.Count(Royal), player.Count(Free));
    EXPECT_EQ(player.Count("Herald"), DaysThere) << "once a day, however often it was renewed";
    const std::pair<const char*, int> bought[] = {{"Gem Letters", 4}, {"Herald Pass", 3}, {"Royal Season", 4},
        {"Log Days", 1}, {"Market Day", 1}, {"Market Day Again", 2}, {"Smith 2", 2}, {"Smith 3", 2}};
    for (const auto& [product, count] : bought)
        EXPECT_EQ(player.Count(std::string("bought ") + product), count) << product;
    EXPECT_EQ(player.Count("bought Piggy Day 3"), player.Count("bought Piggy Bank"));
    EXPECT_GT(player.Count("Thanks"), 3);
    EXPECT_GE(player.Count("Gem Race"), 6) << "in three months";
    EXPECT_GT(player.Count("Merchant's Favour"), 9);
    EXPECT_EQ(player.Phone.Errors, "");
}

} // namespace
} // namespace Corvane
