#pragma once

#include "core/Lifecycle.h"
#include "engine/tasks/Promise.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"
#include "shop/IStoreWrapper.h"
#include "shop/ShopUserData.h"

#include <map>
#include <optional>
#include <set>

namespace Corvane {

/// Keeps the books of what is bought for money. A purchase that the store reports is recorded and owed in one
/// save; who waits for it delivers it at once, else it is delivered when the player is back at the castle. An
/// order that a buyer had to leave to itself is delivered as soon as it is known to be paid.
///
/// Who waits for a purchase is known in four places, since each wait ends at another time:
/// - `PurchaseService`: its screens are open, until the player has seen the outcome;
/// - `m_Buyer`, until the store answers, or has been silent for too long. Then the order is `m_UnderWay`;
/// - `StoreWrapperPurchase5::m_Attempts`: the store owes an answer, also to a buyer who was let go;
/// - `ProductTransStatus::Requested`, in the save: who starts the game anew still hears what came of it.
class PurchaseInfo final : public IPurchaseInfo,
                           public IStarteableWithContext,
                           public ISlowUpdate,
                           public UsesContext {
public:
    void OnStart(IContext& context) override;
    void OnFinish(IContext&) override;

    const ShopProductSettings* FindProduct(std::string_view storeProductId) const; // none that has sold it
    /// Asks the store, and answers when it has: for one buyer at a time. After Success one of these products
    /// is owed: see Deliver. Who hears nothing for too long is let go with TimedOut, and the order goes on.
    eng::Task<PurchaseStatus> Buy(std::string storeProductId, ShopProductSettingsId product);
    /// Nobody waits for it any more, and it isn't over: until then the same can't be bought again.
    bool IsUnderWay(std::string_view storeProductId) const { return m_UnderWay.contains(storeProductId); }
    /// Gives one that is owed; `mark` is the buyer's part of that save. None: there is none, or it can't be
    /// given now.
    std::optional<RewardInfo> Deliver(
        std::string_view storeProductId, const std::function<void()>& mark = {});

    /// The same for a buyer who waits no longer. One that nothing sells now waits for a version that does.
    void DeliverUnseen(const std::string& storeProductId);
    struct Delivery {
        std::string StoreProductId;
        RewardInfo Reward;
    };
    /// What came that way, and the player hasn't been shown yet.
    const std::vector<Delivery>& GetUnseen() const { return m_Unseen; }
    std::vector<Delivery> TakeUnseen() { return std::exchange(m_Unseen, {}); }

    bool ContainsTransaction(PurchaseStore store, std::string_view transId) const override;
    std::vector<ProductRecord> GetMissing(const PurchasesRecordData& other) const override;
    PurchaseKind OnProductPurchased(ProductRecord record, bool isDuplicate) override;
    void OnPurchaseEnded(std::string_view storeProductId, PurchaseStatus status) override;
    void OnOrdersFetched(const std::set<std::string, std::less<>>& openProductIds) override;
    void OnNonConsumablesFetched(PurchaseStore store, const std::vector<std::string>& storeIds) override;

private:
    void OnSlowUpdate(float time) override;
    /// None for what isn't sold any more: the store isn't asked about it.
    const ShopProductSettings* FindOnSale(std::string_view storeProductId) const;
    void OnMoneyGivenBack(const ProductRecord& record);
    bool IsAwaited(std::string_view storeProductId) const;
    void TellBuyer(PurchaseStatus answer);
    void GreetSoon();

    struct Buyer {
        std::string StoreProductId;
        eng::Promise<PurchaseStatus> Told;
        float Waited = 0; // seconds
    };
    std::map<std::string, ShopProductSettingsId, std::less<>> m_ShopProducts; // by their names in the store
    std::optional<Buyer> m_Buyer;
    std::set<std::string, std::less<>> m_UnderWay;
    std::vector<Delivery> m_Unseen;
};

} // namespace Corvane
