#pragma once

#include "shop/IPurchaseService.h"

#include <memory>
#include <optional>

namespace Corvane {

class ISceneryService;
class ShopCommonSetting;
class ShowSceneryOperation;

/// The question whether the player is sure. The confirmation screen gets it and writes the answer.
struct PurchaseQuestion final : Locatable, std::enable_shared_from_this<PurchaseQuestion> {
    ShopProductSettingsId Product;
    ProductUse Use;
    std::vector<IPurchaseService::PriceLabel> Price; // that will be taken, whatever it is a moment later
    std::optional<bool> Buys;
};

/// What was bought, for the screen that hands it over.
struct BoughtProduct final : Locatable {
    explicit BoughtProduct(const ShopProductSettingsId& product)
        : Product(product)
    {
    }
    const ShopProductSettingsId Product;
};

/// What players see around one purchase: before it, while it goes on, and what came of it.
class PurchaseScreens {
public:
    PurchaseScreens(
        IContext& context, const ShopProductSettings& product, const ShopProductPriceTier& priceTier);

    eng::Task<> OfferBeforePurchase(); // perhaps something that spares the player a video
    eng::Task<bool> Confirm(ProductUse use); // false: the player changed their mind
    /// Covers the screen as long as the answer lives, if others than the game take the payment.
    eng::Task<eng::Subscription> WaitForStore();
    eng::Task<> ShowOutcome(PurchaseStatus status, RewardInfo reward, eng::Subscription wait);
    std::optional<ShowSceneryOperation> ShowFailure(PurchaseStatus status);

private:
    bool IsConfirmationWanted(Question question) const;
    std::optional<ShowSceneryOperation> ShowReward(const RewardInfo& reward);
    eng::Task<> PostProcess(std::vector<RewardInfo> rewards);

    IContext& m_Context;
    const ShopProductSettings& m_Product;
    const ShopProductPriceTier& m_PriceTier;
    const ShopCommonSetting& m_CommonSetting;
    ISceneryService& m_SceneryService;
    eng::Subscription m_Confirmation; // closes its screen
};

} // namespace Corvane
