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

void EnergyService::OnStart(IContext& context)
{
    m_Items = context.Settings().Require<ItemSettingsCollection>();
    m_CommonData = context.UserData().Require<CommonData>();
}

/// It is told the count at once, and then asks passes and reminders: by now they have started.
void EnergyService::Activate()
{
    Service<IInventoryController>().RegisterItemChange(
        m_Items->EnergyID, {this, &EnergyService::OnEnergyChanged});
    Service<IVipSystemService>().PassesChanged.add({this, &EnergyService::Refresh});
    OnSlowUpdate(0); // what came while the game was closed, before a pass that allowed it ends
}

int EnergyService::GetEnergyCount() const
{
    return Service<IInventoryController>().GetItemsCountByID(m_Items->EnergyID);
}

int EnergyService::GetMaxEnergy() const
{
    const auto* vip = Service<IVipSystemService>().GetEffect<IMaxEnergySetting>();
    return vip ? vip->GetMaxEnergy() : Service<IInventoryController>().GetMaxLimit(m_Items->EnergyID).first;
}

eng::DateTime EnergyService::GetNextIncrementTime() const
{
    return m_CommonData->GetEnergyTimer();
}

eng::DateTime EnergyService::GetTimeUntilFull() const
{
    const eng::DateTime next = GetNextIncrementTime() == NotTimed // it starts with the next slow update
        ? Service<ITimeService>().UtcNow() + m_Items->EnergyRegenerationTime
        : GetNextIncrementTime();
    return next + m_Items->EnergyRegenerationTime * std::max(GetMaxEnergy() - GetEnergyCount() - 1, 0);
}

/// After a change of the count, the maximum or the timer.
void EnergyService::Refresh()
{
    if (MaxEnergyReached() && GetNextIncrementTime() != NotTimed)
        m_CommonData->SetEnergyTimer(NotTimed); // saved with the change that brought it here
    eng::guard(nullptr, [this] { RenewNotification(); }); // without reminders energy comes all the same
    Changed.tell();
}

void EnergyService::RenewNotification()
{
    if (m_Items->EnergyFullNotification.IsEmpty())
        return;
    Service<IDeviceNotificationService>().CancelNotifications(m_Items->EnergyFullNotification);
    if (!MaxEnergyReached())
        Service<IDeviceNotificationService>().CreateNotification(
            m_Items->EnergyFullNotification, GetTimeUntilFull());
}

void EnergyService::OnSlowUpdate(float)
{
    if (m_GameplayRunning || MaxEnergyReached())
        return;
    const eng::DateTime latest = Service<ITimeService>().UtcNow() + m_Items->EnergyRegenerationTime;
    Deadline next = m_CommonData->GetEnergyTimer();
    if (next == NotTimed || next.Limit(latest)) {
        m_CommonData->SetEnergyTimer(latest);
        m_CommonData->Save();
        Refresh(); // a run may lie between this and what was spent for it
    } else if (Service<ITimeService>().UtcNow() > next) {
        AddEnergy();
    }
}

void EnergyService::AddEnergy()
{
    const int64_t period = std::max<int64_t>(m_Items->EnergyRegenerationTime.ticks(), 1);
    const eng::DateTime next = GetNextIncrementTime();
    const int64_t due = (Service<ITimeService>().UtcNow() - next).ticks() / period + 1;
    m_CommonData->SetEnergyTimer(next + eng::TimeSpan(due * period)); // before the units: one save for both
    const int room = GetMaxEnergy() - GetEnergyCount();
    Service<IInventoryController>().ClaimReward(
        {{m_Items->EnergyID, static_cast<int>(std::min<int64_t>(due, room))}});
}

} // namespace Corvane
