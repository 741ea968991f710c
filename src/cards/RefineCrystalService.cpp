#include "cards/RefineCrystalService.h"

#include "cards/gems/JewelerSetting.h"
#include "core/Deadline.h"
#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<RefineCrystalService> Registered;

} // namespace

void RefineCrystalService::OnSlowUpdate(float)
{
    auto& commonData = UserData<CommonData>();
    if (m_GameplayRunning || !IsUnlocked())
        return;
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    RefineCrystal crystal = commonData.GetRefineCrystal();
    const bool isDue = !crystal.IsReady && now > crystal.Next;
    const bool isTooFar = crystal.Next.Limit(now + Settings<JewelerSetting>().m_CrystalRechargeTime);
    const eng::DateTime refill = EndOfDay(Settings<JewelerSetting>().TimeCondition.get(), now, Context());
    const bool isNewDay = crystal.ChargesNext.IsOver(now, refill);
    if (isDue)
        crystal.IsReady = true;
    if (isNewDay) {
        crystal.ChargesLeft = Settings<JewelerSetting>().m_FinishNowCharges;
        crystal.ChargesNext = refill;
    }
    if (isDue || isTooFar || isNewDay) {
        commonData.SetRefineCrystal(crystal);
        commonData.Save();
    }
    Changed.tell(); // for those who count down
}

bool RefineCrystalService::IsUnlocked() const
{
    return IsTrue(Settings<JewelerSetting>().m_JewelerUnlockCondition.get(), Context());
}

bool RefineCrystalService::IsReadyToClaim() const
{
    return UserData<CommonData>().GetRefineCrystal().IsReady;
}

eng::DateTime RefineCrystalService::GetRechargeTime() const
{
    return UserData<CommonData>().GetRefineCrystal().Next;
}

int RefineCrystalService::GetChargesLeft() const
{
    return UserData<CommonData>().GetRefineCrystal().ChargesLeft;
}

eng::DateTime RefineCrystalService::GetFinishNowTime() const
{
    return UserData<CommonData>().GetRefineCrystal().ChargesNext;
}

std::optional<RewardInfo> RefineCrystalService::ClaimRefineCrystal()
{
    if (!IsReadyToClaim())
        return std::nullopt;
    RefineCrystal crystal = UserData<CommonData>().GetRefineCrystal();
    crystal.IsReady = false;
    crystal.Next = Service<ITimeService>().UtcNow() + Settings<JewelerSetting>().m_CrystalRechargeTime;
    UserData<CommonData>().SetRefineCrystal(crystal); // first: one save for both
    const RewardInfo reward
        = Service<IInventoryController>().ClaimReward({Settings<JewelerSetting>().m_JewelerReward});
    Changed.tell();
    return reward;
}

InventoryItemCreateData RefineCrystalService::GetFinishNowPrice() const
{
    constexpr int LeastPrice = 2;
    const int hours
        = static_cast<int>((GetRechargeTime() - Service<ITimeService>().UtcNow()).totalHours()) + 1;
    InventoryItemCreateData price = Settings<JewelerSetting>().m_FinishNowPrice;
    price.Count = std::max(LeastPrice, hours * price.Count);
    return price;
}

bool RefineCrystalService::FinishGemRecharge()
{
    RefineCrystal crystal = UserData<CommonData>().GetRefineCrystal();
    const auto finish = [&] {
        --crystal.ChargesLeft;
        crystal.IsReady = true;
        UserData<CommonData>().SetRefineCrystal(crystal);
        return std::vector<Upgraded>(); // analytics doesn't count it
    };
    if (crystal.IsReady || crystal.ChargesLeft < 1
        || !Invest(Context(), {GetFinishNowPrice()}, {"generator", "jeweler"}, finish))
        return false;
    Changed.tell();
    return true;
}

} // namespace Corvane
