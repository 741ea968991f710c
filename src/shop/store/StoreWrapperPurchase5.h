#pragma once

#include "cloud/connectivity/IConnectivity.h"
#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "framework/IGameState.h"
#include "shop/IStoreWrapper.h"
#include "shop/store/IBillingService.h"

#include <algorithm>
#include <deque>
#include <set>
#include <vector>

namespace Corvane {

class IIAPVerificationService;

/// Sells through the platform's billing layer. Each order is verified, delivered and only then confirmed, one
/// after the other. Whatever fails in between leaves it unconfirmed: the store brings it again.
class StoreWrapperPurchase5 final : public IStoreWrapper,
                                    public IInitializeWithContext,
                                    public IStarteableWithContext,
                                    public IGameState,
                                    public ISlowUpdate {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;
    void OnSlowUpdate(float time) override;
    void OnAppGamePause(bool isPaused) override;

    bool IsStoreReady() const { return m_IsReady && m_Billing->IsConnected(); }
    bool CanBuyProduct(std::string_view storeProductId) const override;
    std::string GetStorePrice(std::string_view storeProductId) const override;
    void PurchaseProduct(std::string storeProductId) override;
    bool OwesAnswer(std::string_view storeProductId) const override
    {
        return std::ranges::count(m_Attempts, storeProductId, &Attempt::ProductId) > 0;
    }
    void RefreshPurchases() override;
    bool CanRestoreTransactionsManually() const override;
    void RestoreTransactions() override;

private:
    struct Attempt { // to buy something
        std::string ProductId;
        float Waited = 0; // seconds for an answer
        bool HasNewDetails = false; // they had expired, and were fetched once
    };
    /// The platform's answer may never come. That is a failure, too: then it is asked again.
    template <class T>
    static eng::Task<T> InTime(eng::Task<T> asked, eng::CancelToken session, double patience = 60)
    {
        const double end = eng::sinceStart() + patience; // real seconds
        co_await eng::until([asked, end] { return !asked.pending() || eng::sinceStart() >= end; }, session);
        if (asked.pending())
            throw eng::Error(eng::ErrorKind::TimeOut, "the store doesn't answer");
        co_return co_await asked;
    }
    const StoreProduct* Find(std::string_view storeProductId) const;
    void OnConnection(OnlineStatus status);
    eng::Task<> Connect(eng::CancelToken session);
    eng::Task<> FetchPurchases(eng::CancelToken session);

    // --- one purchase
    Attempt* FindAttempt(std::string_view productId);
    void EndAttempt(std::string_view productId);
    bool EndsAttempt(const StoreOrder& order);
    void TellEnd(const StoreOrder& order, PurchaseStatus status) const;
    void OnOrderChanged(const StoreOrder& order);
    void LookForAnswer(float time);
    bool IsDetailsExpired(const StoreOrder& order);
    eng::Task<> TryAgainWithNewDetails(std::string storeProductId, eng::CancelToken session);

    // --- its delivery
    void Enqueue(const StoreOrder& order);
    eng::Task<> ProcessOrders(eng::CancelToken session);
    eng::Task<> Process(StoreOrder order, eng::CancelToken session);
    eng::Task<> Finish(StoreOrder order, eng::CancelToken session);
    eng::Task<> Thank(StoreOrder order, eng::CancelToken session);

    IContext* m_Context = nullptr;
    IBillingService* m_Billing = nullptr;
    IIAPVerificationService* m_Verification = nullptr;
    IPurchaseInfo* m_PurchaseInfo = nullptr;
    eng::CancelSource m_Session; // from start to finish
    bool m_IsEnabled = false, m_IsConnecting = false,
         m_IsReady = false; // ready: it has told what it sells, and has sold
    float m_Patience = 0, m_UntilNextTry = 0; // seconds; the longer it is away, the less often it is asked
    bool m_IsFetching = false, m_WantsToFetch = false, m_HasSoldMeanwhile = false;
    std::vector<StoreProduct> m_Catalogue;
    std::vector<Attempt> m_Attempts; // that the store hasn't answered yet
    std::set<std::string> m_KnownOrders; // the transactions that the store has told of
    static constexpr float FirstLook = 5;
    float m_Silence = 0; // seconds since the store was last asked for what is missing
    float m_NextLook = FirstLook; // seconds of silence until it is asked again
    bool m_IsSomethingLeft = false; // an order that couldn't be delivered
    std::deque<StoreOrder> m_Orders; // the first one is being delivered
    bool m_IsProcessing = false;
};

} // namespace Corvane
