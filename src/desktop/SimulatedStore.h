#pragma once

#include "core/Lifecycle.h"
#include "desktop/SimulatedStoreWindow.h"
#include "engine/data/Random.h"
#include "shop/store/IBillingService.h"

namespace Corvane {

/// How the simulated store treats its customers; shares of 1 purchase.
struct StoreMood {
    bool AsksPlayer = true; // as a real one does, on a screen of its own
    bool IsClosed = false; // nobody gets in
    bool IsSilent = false; // sells, and says nothing until this ends
    double Delay = 0.5; // real seconds before each answer
    double Thinks = 0; // real seconds that the player reads its page
    double Refuses = 0, Defers = 0; // and agrees with the next fetch
    double Forgets = 0; // to answer: the purchase is found with the next fetch
    double Repeats = 0; // the answer
    double Lies = 0; // that it has refused what it has sold
    bool IgnoresThanks = false; // never answers a confirmation
};

/// Stands in for a platform's store: nobody pays anything, and nothing leaves the device. It keeps its books
/// as a real one does, so that a purchase survives whatever happens to the game.
class SimulatedStore final : public IBillingService, public IInitializeWithContext {
public:
    void Initialize(IContext& context) override;

    PurchaseStore Store() const override { return PurchaseStore::Mock; }
    eng::Task<> Connect() override;
    bool IsConnected() const override { return m_IsConnected; }
    eng::Task<std::vector<StoreProduct>> FetchProducts(std::vector<StoreProductDefinition> products) override;
    std::string GetPriceText(const StoreProduct& product) const override;
    void Purchase(std::string productId) override;
    bool IsPageOpen() const override { return m_IsPageOpen; }
    eng::Task<> Confirm(StoreOrder order) override;
    eng::Task<std::vector<StoreOrder>> FetchPurchases() override;
    void RestoreTransactions() override { }

    StoreMood Mood;
    std::vector<StoreOrder> GetOrders() const; // that aren't over, and what is owned for good
    void Refund(std::string_view transactionId);
    void Disconnect();

private:
    struct Entry { // of its books
        DESCRIBED(Entry)
        FIELD(std::string, ProductId);
        FIELD(std::string, TransactionId);
        FIELD(StoreOrderState, State) = StoreOrderState::Pending;
    };
    struct Books {
        DESCRIBED(Books)
        FIELD(std::vector<Entry>, Entries);
    };
    eng::Task<> Sell(std::string productId);
    eng::Task<bool> IsWanted(StoreProduct product);
    eng::Task<> Speak() const; // waits until it does
    StoreOrder OrderOf(const Entry& entry) const;
    StoreProduct Find(std::string_view productId) const;
    void Save() const;

    IContext* m_Context = nullptr;
    std::vector<StoreProduct> m_Products;
    Books m_Books;
    eng::Generator m_Random{1};
    bool m_IsConnected = false, m_IsPageOpen = false;
    eng::Handle<SimulatedStoreWindow> m_Window; // none before the first question
};

} // namespace Corvane
