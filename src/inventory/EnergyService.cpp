#include "inventory/EnergyService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/ItemSettingsCollection.h"
#include "offers/IVipSystemService.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<EnergyService> Registered;

constexpr eng::DateTime NotTimed = eng::DateTime::min();

} // namespace

void EnergyService::Initialize(IContext& context)
{
    m_TimeService = context.Services().Require<ITimeService>();
    m_VipSystemService = context.Services().Require<IVipSystemService>();
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_Notifications = context.Services().Require<IDeviceNotificationService>();
}

void EnergyService::OnStart(IContext& context)
{
    m_Items = context.Settings().Require<ItemSettingsCollection>();
    m_CommonData = context.UserData().Require<CommonData>();
    m_InventoryController->RegisterItemChange(m_Items->EnergyID, {this, &EnergyService::OnEnergyChanged});
    m_VipSystemService->PassesChanged.add({this, &EnergyService::Refresh});
}

void EnergyService::OnFinish(IContext&)
{
    m_InventoryController->UnRegisterItemChange(m_Items->EnergyID, {this, &EnergyService::OnEnergyChanged});
    m_VipSystemService->PassesChanged.remove({this, &EnergyService::Refresh});
}

int EnergyService::GetEnergyCount() const
{
    return m_InventoryController->GetItemsCountByID(m_Items->EnergyID);
}

int EnergyService::GetMaxEnergy() const
{
    const auto* vip = m_VipSystemService->GetEffect<IMaxEnergySetting>();
    return vip ? vip->GetMaxEnergy() : m_InventoryController->GetMaxLimit(m_Items->EnergyID).first;
}

eng::DateTime EnergyService::GetNextIncrementTime() const
{
    return m_CommonData->GetEnergyTimer();
}

eng::DateTime EnergyService::GetTimeUntilFull() const
{
    const eng::DateTime next = GetNextIncrementTime() == NotTimed // it starts with the next slow update
        ? m_TimeService->UtcNow() + m_Items->EnergyRegenerationTime
        : GetNextIncrementTime();
    return next + m_Items->EnergyRegenerationTime * std::max(GetMaxEnergy() - GetEnergyCount() - 1, 0);
}

/// After a change of the count or of the maximum.
void EnergyService::Refresh()
{
    if (MaxEnergyReached() && GetNextIncrementTime() != NotTimed)
        m_CommonData->SetEnergyTimer(NotTimed); // saved with the change that brought it here
    RenewNotification();
    Changed.tell();
}

void EnergyService::RenewNotification()
{
    if (m_Items->EnergyFullNotification.IsEmpty())
        return;
    m_Notifications->CancelNotifications(m_Items->EnergyFullNotification);
    if (!MaxEnergyReached())
        m_Notifications->CreateNotification(m_Items->EnergyFullNotification, GetTimeUntilFull());
}

void EnergyService::OnSlowUpdate(float)
{
    if (m_GameplayRunning || MaxEnergyReached())
        return;
    const eng::DateTime latest = m_TimeService->UtcNow() + m_Items->EnergyRegenerationTime;
    const bool isTooFar = GetNextIncrementTime() > latest; // it was set while the device's clock ran ahead
    if (GetNextIncrementTime() == NotTimed || isTooFar) {
        m_CommonData->SetEnergyTimer(latest);
        m_CommonData->Save();
        Changed.tell();
    } else if (m_TimeService->UtcNow() > GetNextIncrementTime()) {
        AddEnergy();
    }
}

void EnergyService::AddEnergy()
{
    const int64_t period = std::max<int64_t>(m_Items->EnergyRegenerationTime.ticks(), 1);
    const eng::DateTime next = GetNextIncrementTime();
    const int64_t due = (m_TimeService->UtcNow() - next).ticks() / period + 1;
    m_CommonData->SetEnergyTimer(next + eng::TimeSpan(due * period)); // before the units: one save for both
    const int room = GetMaxEnergy() - GetEnergyCount();
    m_InventoryController->ClaimReward({{m_Items->EnergyID, static_cast<int>(std::min<int64_t>(due, room))}});
}

} // namespace Corvane
