#include "TestGame.h"

#include "desktop/SimulatedStore.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "harness/Tries.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "shop/IPurchaseService.h"
#include "shop/store/IIAPVerificationService.h"
#include "shop/store/PurchaseInfo.h"
#include "shop/store/SellForMoney.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

#include <map>
#include <set>

namespace Corvane {
namespace {

constexpr std::string_view BooksKey = "SimulatedStore", SaveFile = "UserDataV2.json";

/// The player signs in and out as the network likes; no save is kept there.
class FickleAccount final : public IUserDatabaseProvider {
public:
    static inline bool HasSignedIn = false;

private:
    eng::Task<CloudSave> SaveUserData(std::string) override { return eng::finished(CloudSave::Refused); }
    eng::Task<std::string> LoadUserData() override { return eng::finished(std::string()); }
    std::string GetUserId() const override { return HasSignedIn ? "alder" : "NoFireBaseId"; }
    bool IsSigned() const override { return HasSignedIn; }
    std::string GetAddress() const override { return ""; }
    bool CanUpload() const override { return false; }
    void SetupUser(bool, bool) override { }
    bool CanSave() const override { return true; }
};

/// Knows what the store has been paid for, and who has used it, behind a network that fails.
class FickleBackend final : public IIAPVerificationService, public IInitializeWithContext {
public:
    static inline double Fails = 0;
    static inline std::map<std::string, std::string> Owners; // by transaction

private:
    void Initialize(IContext& context) override
    {
        m_Store = dynamic_cast<SimulatedStore*>(&context.Service<IBillingService>());
    }
    eng::Task<IAPVerifyResult> VerifyPurchase(std::string user, StoreOrder order) override
    {
        co_await eng::delay(0.05, eng::Clock::Real, eng::life(lifeMark()));
        if (eng::sharedRandom().share() < Fails)
            throw eng::Error(eng::ErrorKind::TimeOut, "the backend doesn't answer");
        const bool isPaid = std::ranges::any_of(m_Store->GetOrders(),
            [&](const StoreOrder& known) { return known.TransactionId == order.TransactionId; });
        if (!isPaid)
            co_return IAPVerifyResult{IAPVerifyStatus::Invalid, true, {}};
        const auto [owner, isNew] = Owners.emplace(order.TransactionId, user);
        co_return IAPVerifyResult{isNew ? IAPVerifyStatus::Valid
                : owner->second == user ? IAPVerifyStatus::DuplicateSameUser
                                        : IAPVerifyStatus::DuplicateOtherUser,
            true, owner->second};
    }

    const SimulatedStore* m_Store = nullptr;
};

/// What outlives a game: the disk and the store's books, and what the test has seen in them.
struct Customer {
    std::string Save, Books;
    std::set<std::string> PaidPiles; // by transaction
    int Orders = 0;
};

/// One run of the game on the customer's device: piles of 10 gems, and a crown that one owns for good.
class Visit {
public:
    explicit Visit(Customer& customer)
        : m_Customer(customer)
    {
        if (customer.Save.empty())
            return;
        eng::dataFiles().write(SaveFile, customer.Save);
        eng::Preferences::current().set(BooksKey, customer.Books);
        m_Store.Initialize(m_Game.Context);
        m_Game.Run(m_Game.Context.Service<IUser>().Load(true));
    }

    SimulatedStore& Store() { return m_Store; }

    void Advance(int frames)
    {
        for (; frames > 0; --frames) {
            m_Game.Advance(0.02);
            for (const StoreOrder& order : m_Store.GetOrders())
                if (order.State != StoreOrderState::Deferred && order.Product.Id == "pile")
                    m_Customer.PaidPiles.insert(order.TransactionId);
        }
    }

    bool IsWaiting() const { return m_Purchase && m_Purchase->pending(); }
    void Buy()
    {
        if (IsWaiting())
            return;
        const bool wantsCrown = eng::sharedRandom().share() < 0.1;
        m_Purchase = m_Game.Service<IPurchaseService>().BuyShopProduct(
            ShopProductSettingsId(wantsCrown ? m_Crown : m_Pile));
        ++m_Customer.Orders;
    }
    void GetMoneyBack()
    {
        for (const StoreOrder& order : m_Store.GetOrders())
            if (order.Product.Id == "crown")
                m_Store.Refund(order.TransactionId);
        m_Game.Service<IStoreWrapper>().RefreshPurchases();
    }
    void ComeToTheCastle() // where late answers of the store are told
    {
        auto& saved = m_Game.UserData<ShopUserData>();
        for (const ProductTransaction& ended : saved.GetFinishedTransactions())
            if (ended.Status == ProductTransStatus::BuySuccess)
                m_Game.Service<PurchaseInfo>().DeliverUnseen(ended.StoreProductId);
            else // the player hears that it was refused
                saved.RemoveTransaction(ended.StoreProductId, ended.Status);
        m_Game.Service<PurchaseInfo>().TakeUnseen();
    }

    /// The power fails: what the last frame has saved doesn't reach the disk, the store knows everything.
    void Kill()
    {
        m_Customer.Save = eng::dataFiles().exists(SaveFile) ? eng::dataFiles().readText(SaveFile) : "";
        Advance(1);
        m_Customer.Books = eng::Preferences::current().text(BooksKey);
    }

    void Settle()
    {
        m_Store.Mood = {.AsksPlayer = false, .Delay = 0.02};
        FickleBackend::Fails = 0;
        eng::Time::current().setScale(1);
        for (int i = 0; i < 5; ++i) {
            m_Game.Service<IStoreWrapper>().RefreshPurchases();
            Advance(200);
            ComeToTheCastle();
        }
        ASSERT_FALSE(IsWaiting()) << "somebody still waits for the store";
        int crowns = 0;
        for (const StoreOrder& order : m_Store.GetOrders()) {
            EXPECT_EQ(order.State, StoreOrderState::Confirmed) << order.Product.Id;
            ++crowns;
        }
        const auto& inventory = m_Game.Service<InventoryController>();
        EXPECT_EQ(
            inventory.GetItemsCountByID(m_Gems, false), 10 * static_cast<int>(m_Customer.PaidPiles.size()));
        EXPECT_EQ(inventory.GetItemsCountByID(m_Crowns, false), crowns);
        EXPECT_TRUE(m_Game.UserData<ShopUserData>().GetFinishedTransactions().empty());
    }

private:
    Customer& m_Customer;
    TestGame m_Game;
    const ItemSettingsID m_Gems{m_Game.Add<CurrencySettings>("gems")};
    const ItemSettingsID m_Crowns{m_Game.Add<CurrencySettings>("crowns")};
    ShopSettingCollection& m_Goods = m_Game.Add<ShopSettingCollection>("goods");
    const ShopProductSettings& m_Pile
        = SellForMoney(m_Game, m_Goods, "pile", {m_Gems, 10}, StoreProductType::Consumable);
    const ShopProductSettings& m_Crown
        = SellForMoney(m_Game, m_Goods, "crown", {m_Crowns, 1}, StoreProductType::NonConsumable);
    SimulatedStore& m_Store = dynamic_cast<SimulatedStore&>(m_Game.Context.Service<IBillingService>());
    std::optional<eng::Task<PurchaseStatus>> m_Purchase;
};

/// Each try is a customer who is unlucky in everything.
struct ManyOrders : harness::LongTest {
    static constexpr int OrdersOfEach = 125;

    void SetUp() override
    {
        LongTest::SetUp();
        SwapServices();
    }
    void TearDown() override { SwapServices(); }
    void SwapServices()
    {
        std::swap(AllServiceMakers()["BackendVerification"], m_Backend);
        std::swap(AllServiceMakers()["CloudCopy"], m_Account);
    }

    using Maker = std::unique_ptr<Locatable> (*)();
    Maker m_Backend = []() -> std::unique_ptr<Locatable> { return std::make_unique<FickleBackend>(); };
    Maker m_Account = []() -> std::unique_ptr<Locatable> { return std::make_unique<FickleAccount>(); };
};

TEST_P(ManyOrders, AreEachDeliveredOnceWhateverFails)
{
    eng::Generator chance(GetParam().seed);
    for (int i = 0; i < GetParam().count && !HasFailure(); ++i) {
        Customer customer;
        FickleBackend::Owners.clear();
        while (customer.Orders < OrdersOfEach) {
            Visit visit(customer);
            eng::sharedRandom().seed(chance.range(0u, 1'000'000u));
            visit.Store().Mood = {.AsksPlayer = false,
                .Delay = chance.range(0.0, 0.1),
                .Refuses = 0.05,
                .Defers = 0.05,
                .Forgets = 0.03,
                .Repeats = 0.1,
                .Lies = 0.03};
            FickleBackend::Fails = chance.range(0.0, 0.2);
            const int leaves = std::min(customer.Orders + chance.range(5, 80), OrdersOfEach);
            visit.Advance(100);
            while (customer.Orders < leaves) {
                visit.Buy();
                visit.Advance(chance.range(1, 20));
                if (chance.share() < 0.05) // a battle stands still, and goes on
                    eng::Time::current().setScale(chance.share() < 0.5 ? 0.f : 1.f);
                if (chance.share() < 0.05)
                    FickleAccount::HasSignedIn = chance.share() < 0.5;
                if (chance.share() < 0.03)
                    visit.Store().Mood.IsSilent = !visit.Store().Mood.IsSilent;
                const double event = chance.share();
                if (event < 0.02)
                    visit.GetMoneyBack();
                else if (event < 0.03)
                    visit.Store().Disconnect();
                else if (event < 0.1)
                    visit.ComeToTheCastle();
                else if (event > 0.97 && visit.IsWaiting())
                    break; // nobody waits for ever
            }
            visit.Kill();
        }
        SCOPED_TRACE("customer " + std::to_string(i));
        Visit(customer).Settle();
    }
}

RUN_TRIES(ManyOrders, 80, 10);

} // namespace
} // namespace Corvane
