#include "castle/raid/RaidService.h"

#include "abilities/loot/ClaimedReward.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/raid/RaidData.h"
#include "framework/RegisterService.h"
#include "offers/IVipSystemService.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopUserData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<RaidService> Registered;

} // namespace

void RaidService::OnStart(IContext& context)
{
    m_Settings = context.Settings().Require<RaidSetting>();
    m_Data = context.UserData().Require<RaidData>();
    Service<IPurchaseService>().Delivered.add({this, &RaidService::OnDelivered});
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

bool RaidService::IsForSale() const
{
    return IsOffered()
        && !Service<IPurchaseService>()
                .GetNumberOfPriceTiers(GetCurrentRaidShopProduct(GetRaidStage()))
                .IsSoldOut();
}

ShopProductSettingsId RaidService::GetCurrentRaidShopProduct(const StageSettingId& stage) const
{
    const auto& vip = Service<IVipSystemService>();
    return m_Settings->GetRaidShopProduct(stage->EnergyCost, vip.IsSilverActive(), vip.IsGoldActive());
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
    const int count // GetNumberOfPriceTiers would tell none once the next price is always ready
        = UserData<ShopUserData>().GetNumberOfBoughtPriceTiers(product, Service<ITimeService>().Now());
    const eng::DateTime reset = GetRaidResetTime() + Service<ITimeService>().TimeZoneOffset();
    for (const ShopProductSettingsId& raid : raids) // a VIP pass may begin or end, and bring another one
        shop.SetProductPriceTier(raid, count, reset); // sold out until then, not longer
    const RewardInfo loot = Service<StageRewards>().ClaimStageRewardRaid(stage);
    Messages::Publish(RaidMessages::RAID_USED, stage);
    eng::detach(ShowReward(Context(), loot));
}

void RaidService::OnSlowUpdate(float)
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    const eng::DateTime next = now + m_Settings->m_RaidResetTime;
    if (m_GameplayRunning || !m_Data->m_FreeResetTimer.IsOver(now, next))
        return;
    m_Data->m_FreeResetTimer = next;
    for (const ShopProductSettingsId& product : m_Settings->GetAllShopProducts())
        Service<IPurchaseService>().RemoveProductTierResetTime(product);
    m_Data->Save();
    Reset.tell();
}

} // namespace Corvane
