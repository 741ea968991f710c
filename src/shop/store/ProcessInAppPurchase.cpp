#include "framework/Condition.h"
#include "framework/commands/CommandSetting.h"
#include "shop/IPurchaseService.h"
#include "shop/PurchaseScreens.h"
#include "shop/store/PurchaseInfo.h"

namespace Corvane {

/// A purchase for money has ended while nobody waited for it.
class ConditionShopFinishedTransaction final : public Condition {
    DESCRIBED(ConditionShopFinishedTransaction, Condition)

    bool Holds(const IContext& context) const override
    {
        return !context.UserData<ShopUserData>().GetFinishedTransactions().empty()
            || !context.Service<PurchaseInfo>().GetUnseen().empty();
    }
};

namespace {

/// Hands over what the store has been paid for while nobody waited, one after the other.
class ProcessInAppPurchase final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override
    {
        auto& saved = UserData<ShopUserData>();
        auto& purchases = Service<PurchaseInfo>();
        for (const ProductTransaction& transaction : saved.GetFinishedTransactions())
            if (transaction.Status == ProductTransStatus::BuySuccess) {
                purchases.DeliverUnseen(transaction.StoreProductId);
            } else if (purchases.FindProduct(transaction.StoreProductId)) {
                saved.RemoveTransaction(transaction.StoreProductId, transaction.Status);
                saved.Save();
                co_await Show(transaction.StoreProductId, PurchaseStatus::Failed, {});
            }
        for (const PurchaseInfo::Delivery& delivery : purchases.TakeUnseen())
            co_await Show(delivery.StoreProductId, PurchaseStatus::Success, delivery.Reward);
    }

    eng::Task<> Show(std::string storeProductId, PurchaseStatus status, RewardInfo reward)
    {
        const ShopProductSettings& product = *Service<PurchaseInfo>().FindProduct(storeProductId);
        PurchaseScreens screens(Context(), product, *product.GetPriceTier(storeProductId));
        co_await screens.ShowOutcome(status, std::move(reward), {});
    }
};

class ProcessInAppPurchaseCmdSetting final : public CommandSettingOf<ProcessInAppPurchase> {
    DESCRIBED(ProcessInAppPurchaseCmdSetting, CommandSetting)
};

} // namespace
} // namespace Corvane
