#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "framework/Condition.h"
#include "shop/PurchasesRecordData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

ProductRecord Record(double daysAgo, float price, bool isGift = false)
{
    ProductRecord record;
    record.Time = eng::DateTime(2024, 5, 1, 12) - eng::TimeSpan::ofDays(daysAgo);
    record.m_PurchasePriceUsd = price;
    record.m_IsStoreReward = isGift;
    return record;
}

TEST(PurchaseRecords, TellWhatThePlayerPaidLately)
{
    PurchasesRecordData records;
    const eng::DateTime now(2024, 5, 1, 12);
    records.AddRecord(Record(3, 9.99f, true));
    EXPECT_FALSE(records.IsPayer()) << "a gift is no payment";
    EXPECT_EQ(records.GetLastPurchaseTime(), eng::DateTime::min());
    EXPECT_EQ(records.GetStatistics(now).Count, 0);
    records.AddRecord(Record(46, 99.99f));
    for (const float price : {1.99f, 4.99f, 9.99f})
        records.AddRecord(Record(5, price));
    EXPECT_EQ(records.GetFirstPurchaseTime(), now - eng::TimeSpan::ofDays(46));
    EXPECT_EQ(records.GetStatistics(now).Count, 3);
    EXPECT_FLOAT_EQ(records.GetStatistics(now).Total, 16.97f);
    EXPECT_FLOAT_EQ(records.GetStatistics(now).Highest, 9.99f);
    EXPECT_FLOAT_EQ(records.GetStatistics(now).Median, 4.99f);
    records.AddRecord(Record(0, 0.99f));
    EXPECT_FLOAT_EQ(records.GetStatistics(now).Median, 3.49f);
}

TEST(PurchaseRecords, KnowTheStoreByItsTransactionIds)
{
    struct Case {
        const char* Id;
        PurchaseStore Store;
    };
    const Case cases[] = {
        {"", PurchaseStore::Unknown},
        {"490001234567890", PurchaseStore::AppleAppStore},
        {"99999999999999999999999", PurchaseStore::GooglePlay}, // beyond 64 bits
        {"GPA.3372-4150-1190-12345", PurchaseStore::GooglePlay},
        {"abcdefghijklmnopqrstuv", PurchaseStore::GooglePlay}, // as long as our own short ids
        {"0f8fad5b-d9cb-469f-a165-70867728950e", PurchaseStore::Mock},
    };
    for (const Case& c : cases)
        EXPECT_EQ(DetectStore(c.Id), c.Store) << c.Id;
}

TEST(PurchaseRecords, GateOffersByDays)
{
    TestGame game;
    game.Start();
    struct Case {
        const char* Why;
        const char* Condition;
        double HoursAgo; // negative: never
        bool IsTrue;
    };
    const Case cases[] = {
        {"never paid", R"({"$type":"ConditionIsPayer"})", -1, false},
        {"asked for that", R"({"$type":"ConditionIsPayer","m_IsTrue":false})", -1, true},
        {"since never is no time", R"({"$type":"ConditionTimeSincePurchase"})", -1, false},
        {"at once", R"({"$type":"ConditionTimeSincePurchase"})", 0, true},
        {"the day after hasn't come", R"({"$type":"ConditionTimeSincePurchase","m_NextDay":true})", 0, false},
        {"days begin at midnight", R"({"$type":"ConditionTimeSincePurchase","m_Time":864000000000})", 13,
            true},
        {"five minutes", R"({"$type":"ConditionTimeSinceLastPurchase"})", 0.08, false},
        {"and one more", R"({"$type":"ConditionTimeSinceLastPurchase"})", 0.1, true},
        {"or never", R"({"$type":"ConditionTimeSinceLastPurchase"})", -1, true},
    };
    for (const Case& c : cases) {
        auto& records = game.UserData<PurchasesRecordData>();
        records = PurchasesRecordData();
        if (c.HoursAgo >= 0) {
            ProductRecord record = Record(0, 1);
            record.Time = game.Service<ITimeService>().Now() - eng::TimeSpan::ofHours(c.HoursAgo);
            records.AddRecord(record);
        }
        const auto condition = eng::makeFromJson<Condition>(eng::Json::parse(c.Condition, c.Why));
        EXPECT_EQ(IsTrue(condition.get(), game.Context), c.IsTrue) << c.Why;
    }
}

} // namespace
} // namespace Corvane
