#pragma once

#include "core/Lifecycle.h"
#include "engine/tasks/Promise.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"
#include "shop/IStoreWrapper.h"
#include "shop/ShopUserData.h"

#include <map>
#include <optional>

namespace Corvane {

/// Keeps the books of what is bought for money. A purchase that the store reports is recorded and owed in one
/// save; who waits for it delivers it at once, else it is delivered when the player is back at the castle.
class PurchaseInfo final : public IPurchaseInfo, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;
    void OnFinish(IContext&) override { m_Buyers.clear(); }

    const ShopProductSettings* FindProduct(std::string_view storeProductId) const; // none that sells it
    struct Answer {
        PurchaseStatus Status = PurchaseStatus::None;
        bool IsDuplicate = false; // the store had told of this purchase before
    };
    /// Asks the store, and answers when it has. After Success one of these products is owed: see Deliver.
    eng::Task<Answer> Buy(std::string storeProductId, ShopProductSettingsId product);
    /// Gives one that is owed. None: there is none, or it can't be given now.
    std::optional<RewardInfo> Deliver(
        std::string_view storeProductId, const std::function<void()>& mark = {});

    bool ContainsTransaction(PurchaseStore store, std::string_view transId) const override;
    PurchaseKind OnProductPurchased(ProductRecord record, bool isDuplicate) override;
    void OnPurchaseEnded(std::string_view storeProductId, PurchaseStatus status) override;
    void OnNonConsumablesFetched(PurchaseStore store, const std::vector<std::string>& storeIds) override;

private:
    void TellBuyer(std::string_view storeProductId, Answer answer);
    void DeliverSoon();

    std::map<std::string, ShopProductSettingsId, std::less<>> m_ShopProducts; // by their names in the store
    std::map<std::string, eng::Promise<Answer>, std::less<>> m_Buyers;
};

} // namespace Corvane
