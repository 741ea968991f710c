#include "framework/Condition.h"
#include "framework/commands/CommandSetting.h"
#include "shop/IPurchaseService.h"
#include "shop/PurchaseRequest.h"
#include "shop/PurchaseScreens.h"
#include "shop/store/PurchaseInfo.h"

namespace Corvane {

/// A purchase for money has ended while nobody waited for it.
class ConditionShopFinishedTransaction final : public Condition {
    DESCRIBED(ConditionShopFinishedTransaction, Condition)

    bool Holds(const IContext& context) const override
    {
        return !context.UserData<ShopUserData>().GetFinishedTransactions().empty();
    }
};

namespace {

/// Hands over what the store has been paid for, one after the other.
class ProcessInAppPurchase final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override
    {
        auto& saved = UserData<ShopUserData>();
        auto& purchases = Service<PurchaseInfo>();
        for (const ProductTransaction& transaction : saved.GetFinishedTransactions()) {
            const ShopProductSettings* product = purchases.FindProduct(transaction.StoreProductId);
            const ShopProductPriceTier* tier
                = product ? product->GetPriceTier(transaction.StoreProductId) : nullptr;
            if (!tier)
                continue; // it waits for a version that sells it
            PurchaseScreens screens(Context(), *product, *tier);
            if (transaction.Status == ProductTransStatus::BuyFailed) {
                saved.RemoveTransaction(transaction.StoreProductId, transaction.Status);
                saved.Save();
                co_await screens.ShowOutcome(PurchaseStatus::Failed, {}, {});
                continue;
            }
            const auto count = [&] { PurchaseRequest(Context(), *product, *tier).CountTier(); };
            if (const auto reward = purchases.Deliver(transaction.StoreProductId, count)) {
                Messages::Publish(PurchaseMessages::PENDING_IAP_PROCESSED, ShopProductSettingsId(*product));
                Service<IPurchaseService>().ProductsChanged.tell();
                co_await screens.ShowOutcome(PurchaseStatus::Success, *reward, {});
            }
        }
    }
};

class ProcessInAppPurchaseCmdSetting final : public CommandSetting {
    DESCRIBED(ProcessInAppPurchaseCmdSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<ProcessInAppPurchase>(m_StartUpCmdSetup);
    }
};

} // namespace
} // namespace Corvane
