#include "desktop/ads/SimulatedOfferWall.h"

#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

const RegisterService<SimulatedOfferWall> Registered("OfferWallProvider");

constexpr std::string_view BalanceKey = "SimulatedOfferWall.Balance";

int Balance()
{
    return static_cast<int>(eng::Preferences::current().integer(BalanceKey));
}
void AddToBalance(int amount)
{
    eng::Preferences::current().set(BalanceKey, Balance() + amount);
    eng::Preferences::current().save();
}

} // namespace

eng::Task<> SimulatedOfferWall::OnStartAsync(IContext& context)
{
    const auto& settings = context.Settings<SimulatedAdsSetting>();
    m_Seconds = settings.Seconds;
    m_Reward = settings.OfferReward;
    m_Window = co_await SimulatedAdWindow::Load(settings.Window);
}

eng::Task<> SimulatedOfferWall::StayAwayIf(OfferWallFault fault) const
{
    co_await eng::until([this, fault] { return Fault != fault; }, eng::life(lifeMark()));
}

eng::Task<bool> SimulatedOfferWall::Connect(std::string)
{
    co_await StayAwayIf(OfferWallFault::NeverConnects);
    co_return Fault != OfferWallFault::RefusesToConnect;
}

eng::Task<bool> SimulatedOfferWall::Show(std::string)
{
    m_IsReady = false;
    co_await StayAwayIf(OfferWallFault::NeverCloses);
    const bool hasDone = co_await WatchSimulated(m_Window, m_Seconds);
    if (hasDone)
        AddToBalance(m_Reward);
    co_return hasDone;
}

eng::Task<int> SimulatedOfferWall::GetBalance()
{
    co_await StayAwayIf(OfferWallFault::HidesBalance);
    co_return Balance();
}

eng::Task<bool> SimulatedOfferWall::Spend(int amount)
{
    if (Fault == OfferWallFault::RefusesToPay || amount > Balance())
        co_return false;
    AddToBalance(-amount);
    co_await StayAwayIf(OfferWallFault::NeverTellsOfPayment);
    co_return true;
}

} // namespace Corvane
