#include "cloud/connectivity/NeedsInternet.h"

#include "cloud/connectivity/IConnectivity.h"
#include "cloud/connectivity/OnlineCheckerSetting.h"
#include "cloud/connectivity/Probe.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

namespace {

constexpr double PingTimeout = 5; // seconds: the player waits

} // namespace

/// Asks for patience while the connection is lost, and goes by itself when it's back.
class WaitForInternetConnectionScreen final : public SimpleScreen {
    DESCRIBED(WaitForInternetConnectionScreen, SimpleScreen)

    void OnShow(bool) override { eng::detach(CloseWhenOnline(m_Shown.emplace().token())); }
    void OnHide(bool, bool) override
    {
        if (const auto shown = std::exchange(m_Shown, std::nullopt))
            shown->cancel();
    }
    eng::Task<> CloseWhenOnline(eng::CancelToken shown)
    {
        co_await Service<IConnectivity>().WaitUntilOnline(std::move(shown));
        co_await Service<ISceneryService>().Close(
            Settings<OnlineCheckerSetting>().WaitingForInternetSceneryId);
    }

    std::optional<eng::CancelSource> m_Shown;
};

eng::Task<bool> NeedsInternet(IContext& context, eng::CancelToken life)
{
    const auto& connectivity = context.Service<IConnectivity>();
    const auto& settings = context.Settings<OnlineCheckerSetting>();
    if (connectivity.IsOnline())
        co_return true;
    if (connectivity.Status() == OnlineStatus::Unknown
        && (settings.m_URLs.empty() || co_await AnyAnswers(settings.m_URLs, {"GET", PingTimeout}, life)))
        co_return true;
    const ScenerySettingId& scenery = settings.WaitingForInternetSceneryId;
    co_await context.Service<ISceneryService>().Show(scenery).WaitForHide();
    co_return connectivity.IsOnline();
}

} // namespace Corvane
