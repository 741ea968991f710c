#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/CastleService.h"
#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "platform/IAnalyticService.h"
#include "platform/IPrivacyService.h"
#include "quests/UserLevelService.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductPriceTier.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {
namespace {

/// Tells those who measure where players come from how far such players get, and what they pay.
class GameAttribution final : public IStarteableWithContext, public UsesContext {
    void OnStart(IContext&) override
    {
        Service<IPrivacyService>().Changed.add({this, &GameAttribution::DescribePlayer});
        Messages::Subscribe(CampaignMessages::NEW_STAGE_UNLOCKED, {this, &GameAttribution::OnStageUnlocked});
        Messages::Subscribe(PLAYER_LEVEL_CHANGED, {this, &GameAttribution::OnLevelChanged});
        Messages::Subscribe(
            PurchaseMessages::PURCHASES_UPDATED_PRODUCT, {this, &GameAttribution::OnProductBought});
        DescribePlayer();
    }

    std::string LastStage() const
    {
        const std::string stage = Service<CastleService>().GetLastStageName();
        return stage.empty() ? "none" : stage;
    }
    void DescribePlayer()
    {
        auto& analytics = Service<IAnalyticService>();
        analytics.SetUserProperty(AnalyticModuleType::MMP, "lastStage", LastStage());
        analytics.SetUserProperty(
            AnalyticModuleType::MMP, "userLevel", std::to_string(Service<UserLevelService>().GetLevel()));
    }
    void OnLevelChanged(int) { DescribePlayer(); }
    void OnStageUnlocked(const StageSettingId&, const StageSettingId&)
    {
        DescribePlayer();
        Service<IAnalyticService>().LogEvent(
            AnalyticModuleType::MMP, {"last_stage", {{"attr_cleared_stage", LastStage()}}});
    }
    void OnProductBought(
        const ShopProductSettingsId& product, const ShopProductPriceTier& tier, PurchaseStatus status)
    {
        if (status == PurchaseStatus::Success && tier.PriceType() == PriceType::InAppPurchase)
            Service<IAnalyticService>().LogEvent(AnalyticModuleType::MMP,
                {"purchase",
                    {{"product_id", product.ToString()}, {"store_product_id", tier.GetProductId()},
                        {"quantity", int64_t(1)}, {"price", double(tier.EditorPriceUSD)},
                        {"currency", "USD"}}});
    }
};

const RegisterService<GameAttribution> Registered;

} // namespace
} // namespace Corvane
