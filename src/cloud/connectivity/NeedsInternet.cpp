#include "cloud/connectivity/NeedsInternet.h"

#include "cloud/connectivity/IConnectivity.h"
#include "cloud/connectivity/OnlineCheckerSetting.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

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

eng::Task<bool> NeedsInternet(IContext& context)
{
    const auto& connectivity = context.Service<IConnectivity>();
    if (connectivity.Status() != OnlineStatus::Offline)
        co_return true; // what isn't known yet, the request will find out
    const ScenerySettingId& scenery = context.Settings<OnlineCheckerSetting>().WaitingForInternetSceneryId;
    co_await context.Service<ISceneryService>().Show(scenery).WaitForHide();
    co_return connectivity.IsOnline();
}

} // namespace Corvane
