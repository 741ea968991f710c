#include "TestGame.h"
#include "web/TestServer.h"

#include "cloud/backend/BackendSetting.h"
#include "engine/data/Json.h"
#include "shop/store/IIAPVerificationService.h"

namespace Corvane {
namespace {

struct BackendVerification : testing::Test {
    TestServer Server;
    TestGame Game;

    void SetUp() override
    {
        auto& backend = Game.Settings<BackendSetting>();
        backend.m_Hostname = Server.Host();
        backend.m_Port = Server.Port();
        backend.m_ApiKey = "secret";
    }
    void Say(std::string body, int status = 200)
    {
        Server.On("POST /v1/projects/bf/iap/purchases:verify",
            [body, status](const auto&) { return TestServer::Response{.Status = status, .Body = body}; });
    }
    IAPVerifyResult Verify(PurchaseStore store = PurchaseStore::GooglePlay, std::string user = "alder")
    {
        StoreOrder order;
        order.Store = store;
        order.TransactionId = "GPA.1";
        order.Receipt = "paid";
        order.AccountId = "a";
        order.ProfileId = "p";
        order.Product.Id = "gems";
        return Game.Run(Game.Service<IIAPVerificationService>().VerifyPurchase(std::move(user), order));
    }
};

TEST_F(BackendVerification, AsksWithWhatTheStoreTold)
{
    Say(R"({"status": "VERIFICATION_STATUS_DUPLICATE_OTHER_USER", "originalUserId": "rowan", "isSandbox": true})");
    const IAPVerifyResult result = Verify();
    EXPECT_EQ(result.Status, IAPVerifyStatus::DuplicateOtherUser);
    EXPECT_EQ(result.OriginalUserId, "rowan");
    EXPECT_TRUE(result.IsSandbox);
    const TestServer::Request asked = Server.Requests().back();
    EXPECT_EQ(asked.Header("x-cv-api-key"), "secret");
    EXPECT_EQ(eng::Json::parse(asked.Body).toText(),
        R"({"userId":"alder","transactionId":"GPA.1","googlePlay":{"receipt":"paid","obfuscatedAccountId":"a","obfuscatedProfileId":"p"}})");
    Verify(PurchaseStore::Mock);
    EXPECT_EQ(eng::Json::parse(Server.Requests().back().Body)["mock"].toText(), R"({"productId":"gems"})");
}

TEST_F(BackendVerification, BelievesNoLiesAndNoSilence)
{
    for (const char* lie : {R"({"status": "verification_status_valid"})", "{}", "yes", "[1]", ""}) {
        Say(lie);
        EXPECT_THROW(Verify(), eng::Error) << lie;
    }
    Say(R"({"status": "VERIFICATION_STATUS_VALID"})");
    EXPECT_THROW(Verify(PurchaseStore::Unknown), eng::Error);
    using enum TestServer::Mood;
    for (const TestServer::Mood mood : {Half, Garbage, Broken, Nonsense, HangsUp}) {
        Server.SetMood(mood);
        EXPECT_THROW(Verify(), eng::Error) << static_cast<int>(mood);
    }
    Server.SetMood(Fine);
    EXPECT_EQ(Verify().Status, IAPVerifyStatus::Valid);
    Server.Go();
    EXPECT_THROW(Verify(), eng::Error);
}

TEST_F(BackendVerification, WithoutABackendRealOrdersWait)
{
    Game.Settings<BackendSetting>().m_Hostname = "";
    EXPECT_EQ(Verify(PurchaseStore::Mock).Status, IAPVerifyStatus::Valid);
    EXPECT_THROW(Verify(), eng::Error) << "nobody has said that it is forged";
}

} // namespace
} // namespace Corvane
