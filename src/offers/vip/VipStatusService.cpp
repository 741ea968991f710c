#include "offers/vip/VipStatusService.h"

#include "abilities/loot/ClaimedReward.h"
#include "core/RanAhead.h"
#include "framework/RegisterService.h"
#include "framework/commands/CommandSetting.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<VipStatusService> Registered;

class VipStatusRewardCommand final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override
    {
        return ShowReward(Context(), Service<VipStatusService>().ClaimTodaysReward());
    }
};

/// Hands the player what the status brings today.
class VipStatusRewardCommandSetting final : public CommandSettingOf<VipStatusRewardCommand> {
    DESCRIBED(VipStatusRewardCommandSetting, CommandSetting)
};

} // namespace

class ConditionHasPlayerVipStatus final : public Condition {
    DESCRIBED(ConditionHasPlayerVipStatus, Condition)
    FIELD(bool, m_Valid) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<VipStatusService>().IsPlayerVip() == m_Valid;
    }
};

/// Today's reward waits.
class ConditionCanConsumeVipReward final : public Condition {
    DESCRIBED(ConditionCanConsumeVipReward, Condition)
    FIELD(bool, m_Valid) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<VipStatusService>().CanConsumeVipRewardToday() == m_Valid;
    }
};

void VipStatusService::OnStart(IContext&)
{
    Service<IPurchaseService>().Delivered.add({this, &VipStatusService::OnDelivered});
}

eng::DateTime VipStatusService::Today() const
{
    return Service<ITimeService>().Now().date();
}

bool VipStatusService::IsPlayerVip() const
{
    return Today() <= UserData<CommonData>().GetVipStatus().End;
}

eng::DateTime VipStatusService::GetEnd() const
{
    return UserData<CommonData>().GetVipStatus().End + eng::TimeSpan::ofDays(1);
}

bool VipStatusService::CanConsumeVipRewardToday() const
{
    const eng::DateTime last = UserData<CommonData>().GetVipStatus().Consumed;
    return IsPlayerVip() && (last < Today() || RanAhead(last, Today()) != eng::TimeSpan());
}

/// In the save of the delivery. The first day's reward came with the product.
void VipStatusService::OnDelivered(const ShopProductSettingsId& product)
{
    if (product->ActivateVIPStatus)
        UserData<CommonData>().SetVipStatus({Today() + product->VipTime, Today()});
}

RewardInfo VipStatusService::ClaimTodaysReward()
{
    if (!CanConsumeVipRewardToday())
        return {};
    auto& common = UserData<CommonData>();
    common.SetVipStatus({common.GetVipStatus().End, Today()}); // the grant saves both
    const ShopProductSettings& product = *Settings<VipStatusSettings>().ShopProductId;
    return Service<IInventoryController>().ClaimReward(product.GetRewards(), product.InventorySource);
}

} // namespace Corvane
