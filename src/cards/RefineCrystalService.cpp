#include "cards/RefineCrystalService.h"

#include "cards/gems/JewelerSetting.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<RefineCrystalService> Registered;

} // namespace

void RefineCrystalService::Initialize(IContext& context)
{
    m_Context = &context;
    m_TimeService = context.Services().Require<ITimeService>();
    m_InventoryController = context.Services().Require<IInventoryController>();
}

void RefineCrystalService::OnStart(IContext& context)
{
    m_Settings = context.Settings().Require<JewelerSetting>();
    m_CommonData = context.UserData().Require<CommonData>();
}

void RefineCrystalService::OnSlowUpdate(float)
{
    if (m_GameplayRunning || !IsUnlocked())
        return;
    const eng::DateTime now = m_TimeService->UtcNow();
    RefineCrystal crystal = m_CommonData->GetRefineCrystal();
    const bool isDue = !crystal.IsReady && now > crystal.Next, isNewDay = now > crystal.ChargesNext;
    if (isDue)
        crystal.IsReady = true;
    if (isNewDay) {
        crystal.ChargesLeft = m_Settings->m_FinishNowCharges;
        crystal.ChargesNext = now.date() + eng::TimeSpan::ofDays(1);
    }
    if (isDue || isNewDay) {
        m_CommonData->SetRefineCrystal(crystal);
        m_CommonData->Save();
    }
    Changed.tell(); // for those who count down
}

bool RefineCrystalService::IsUnlocked() const
{
    return IsTrue(m_Settings->m_JewelerUnlockCondition.get(), *m_Context);
}

bool RefineCrystalService::IsReadyToClaim() const
{
    return m_CommonData->GetRefineCrystal().IsReady;
}

eng::DateTime RefineCrystalService::GetRechargeTime() const
{
    return m_CommonData->GetRefineCrystal().Next;
}

int RefineCrystalService::GetChargesLeft() const
{
    return m_CommonData->GetRefineCrystal().ChargesLeft;
}

eng::DateTime RefineCrystalService::GetFinishNowTime() const
{
    return m_CommonData->GetRefineCrystal().ChargesNext;
}

std::optional<RewardInfo> RefineCrystalService::ClaimRefineCrystal()
{
    if (!IsReadyToClaim())
        return std::nullopt;
    RefineCrystal crystal = m_CommonData->GetRefineCrystal();
    crystal.IsReady = false;
    crystal.Next = m_TimeService->UtcNow() + m_Settings->m_CrystalRechargeTime;
    m_CommonData->SetRefineCrystal(crystal); // first: one save for both
    const RewardInfo reward = m_InventoryController->ClaimReward({m_Settings->m_JewelerReward});
    Changed.tell();
    return reward;
}

InventoryItemCreateData RefineCrystalService::GetFinishNowPrice() const
{
    constexpr int LeastPrice = 2;
    const int hours = static_cast<int>((GetRechargeTime() - m_TimeService->UtcNow()).totalHours()) + 1;
    InventoryItemCreateData price = m_Settings->m_FinishNowPrice;
    price.Count = std::max(LeastPrice, hours * price.Count);
    return price;
}

bool RefineCrystalService::FinishGemRecharge()
{
    RefineCrystal crystal = m_CommonData->GetRefineCrystal();
    const auto finish = [&] {
        --crystal.ChargesLeft;
        crystal.IsReady = true;
        m_CommonData->SetRefineCrystal(crystal);
        return std::vector<Upgraded>(); // analytics doesn't count it
    };
    if (crystal.IsReady || crystal.ChargesLeft < 1
        || !Invest(*m_Context, {GetFinishNowPrice()}, {"generator", "jeweler"}, finish))
        return false;
    Changed.tell();
    return true;
}

} // namespace Corvane
