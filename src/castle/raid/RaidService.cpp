#include "castle/raid/RaidService.h"

#include "abilities/loot/ClaimedReward.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/raid/RaidData.h"
#include "framework/RegisterService.h"
#include "offers/IVipSystemService.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<RaidService> Registered;

} // namespace

void RaidService::OnStart(IContext& context)
{
    m_Settings = context.Settings().Require<RaidSetting>();
    m_Data = context.UserData().Require<RaidData>();
    m_Deliveries = Service<IPurchaseService>().Delivered.subscribe({this, &RaidService::OnDelivered});
}

StageSettingId RaidService::GetRaidStage() const
{
    const auto& castle = Service<CastleService>();
    return castle.GetLastFullClearedStage(castle.GetMainCastleId());
}

bool RaidService::IsOffered() const
{
    return !GetRaidStage().IsEmpty()
        && Service<CastleService>().GetSelectedDifficulty() == StageDifficulty::Common;
}

ShopProductSettingsId RaidService::GetCurrentRaidShopProduct(const StageSettingId& stage)
{
    const auto& vip = Service<IVipSystemService>();
    const ShopProductSettingsId product
        = m_Settings->GetRaidShopProduct(stage->EnergyCost, vip.IsSilverActive(), vip.IsGoldActive());
    const ShopProductSettingsId before
        = std::exchange(m_CurrentProduct, product); // the shop's news ask again
    if (!before.IsEmpty() && before != product) {
        auto& shop = Service<IPurchaseService>();
        shop.SetProductPriceTier(product, shop.GetNumberOfPriceTiers(before).Bought, eng::DateTime::max());
    }
    return product;
}

eng::DateTime RaidService::GetRaidResetTime() const
{
    return m_Data->m_FreeResetTimer;
}

void RaidService::OnDelivered(const ShopProductSettingsId& product)
{
    const StageSettingId stage = GetRaidStage();
    const std::vector<ShopProductSettingsId> raids = m_Settings->GetAllShopProducts();
    if (stage.IsEmpty() || std::ranges::find(raids, product) == raids.end())
        return;
    auto& shop = Service<IPurchaseService>();
    shop.SetProductPriceTier(product, shop.GetNumberOfPriceTiers(product).Bought,
        GetRaidResetTime() + Service<ITimeService>().TimeZoneOffset()); // sold out until then, not longer
    const RewardInfo loot = Service<StageRewards>().ClaimStageRewardRaid(stage);
    Messages::Publish(RaidMessages::RAID_USED, stage);
    eng::detach(ShowReward(Context(), loot));
}

void RaidService::OnSlowUpdate(float)
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    const eng::DateTime next = now + m_Settings->m_RaidResetTime;
    const bool isDue
        = now >= m_Data->m_FreeResetTimer || m_Data->m_FreeResetTimer > next; // of a clock that ran ahead
    if (m_GameplayRunning || !isDue)
        return;
    m_Data->m_FreeResetTimer = next;
    for (const ShopProductSettingsId& product : m_Settings->GetAllShopProducts())
        Service<IPurchaseService>().RemoveProductTierResetTime(product);
    m_Data->Save();
    Reset.tell();
}

} // namespace Corvane
