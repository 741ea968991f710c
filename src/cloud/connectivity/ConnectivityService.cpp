#include "cloud/connectivity/ConnectivitySetting.h"
#include "cloud/connectivity/IConnectivity.h"
#include "cloud/connectivity/OnlineCheckerSetting.h"
#include "cloud/connectivity/Probe.h"
#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "engine/tasks/Join.h"
#include "engine/web/Web.h"
#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

#include <cmath>

namespace Corvane {
namespace {

/// Keeps looking whether the internet answers. One lost answer doesn't make the game offline; a lost network
/// does, at once.
class ConnectivityService final : public IConnectivity,
                                  public IInitializeWithContext,
                                  public IActivate,
                                  public UsesContext {
public:
    OnlineStatus Status() const override { return m_Status; }

    eng::Task<> WaitUntilOnline(eng::CancelToken token) override
    {
        if (IsOnline())
            co_return;
        Activate();
        co_await eng::until([this] { return IsOnline(); }, std::move(token));
    }

    void Initialize(IContext&) override
    {
        m_Status = eng::Web::current().isReachable() ? OnlineStatus::Unknown : OnlineStatus::Offline;
        Messages::Publish(ONLINE_STATUS_CHANGED, m_Status);
        if (auto* debug = Services().Get<IDebugService>())
            debug->AddCommand({"online", "asks all addresses that tell whether the game is online",
                [this](const std::string&) { eng::detach(CheckAll()); }});
    }
    void DeInitialize() override { DeActivate(); }

    void Activate() override
    {
        if (m_Loop || !Settings<ConnectivitySetting>().m_ConnectivityServiceEnabled)
            return;
        m_Loop.emplace();
        eng::detach(Monitor(m_Loop->token()));
    }
    void DeActivate() override
    {
        if (const auto loop = std::exchange(m_Loop, std::nullopt))
            loop->cancel();
    }

private:
    void SetStatus(OnlineStatus status)
    {
        if (std::exchange(m_Status, status) != status)
            Messages::Publish(ONLINE_STATUS_CHANGED, status);
    }

    /// Tells developers which address answers, each by itself.
    eng::Task<> CheckAll()
    {
        const eng::CancelToken life = eng::life(lifeMark());
        std::vector<std::string> urls = Settings<ConnectivitySetting>().m_PrimaryProbeUrls;
        for (const auto* others :
            {&Settings<ConnectivitySetting>().m_BackupProbeUrls, &Settings<OnlineCheckerSetting>().m_URLs})
            urls.insert(urls.end(), others->begin(), others->end());
        for (const std::string& url : urls) {
            constexpr double Patience = 5; // seconds
            const bool answers = co_await AnyAnswers({url}, {"GET", Patience}, life);
            eng::logInfo(url + (answers ? " answers" : " doesn't answer"));
        }
    }

    eng::Task<> LearnInitialStatus(double patience)
    {
        auto* provider = Services().Get<IInitialConnectivityProvider>();
        if (m_Status != OnlineStatus::Unknown || !provider)
            co_return;
        try {
            SetStatus(co_await eng::within(patience, provider->InitialOnlineStatus()));
        } catch (const eng::Error& error) {
            if (error.kind() != eng::ErrorKind::TimeOut)
                throw;
        }
    }

    /// Ends early when a network comes or goes.
    static eng::Task<> Pause(double seconds, double slice, eng::CancelToken token)
    {
        const bool wasReachable = eng::Web::current().isReachable();
        while (seconds > 0 && eng::Web::current().isReachable() == wasReachable) {
            co_await eng::delay(std::min(slice, seconds), eng::Clock::Real, token);
            seconds -= slice;
        }
    }

    eng::Task<> Monitor(eng::CancelToken token)
    {
        const auto& settings = Settings<ConnectivitySetting>();
        const auto atLeastOne = [](int value) { return std::max(value, 1); };
        const Probe probe{settings.m_ProbeMethod, double(atLeastOne(settings.m_ProbeTimeoutSeconds)),
            size_t(atLeastOne(settings.m_ProbeConcurrency))};
        const double offlinePause = atLeastOne(settings.m_NextCheckWhenOfflineDelaySeconds);
        const double onlinePause = atLeastOne(settings.m_NextCheckWhenOnlineDelaySeconds);
        const double slice = atLeastOne(settings.m_ActiveWaitSliceSeconds);
        const int confirmationsNeeded = atLeastOne(settings.m_NumConfirmationsToGoOnline);
        const int failuresNeeded = atLeastOne(settings.m_NumFailuresToGoOffline);

        co_await LearnInitialStatus(probe.Timeout);
        token.throwIfCancelled();
        if (m_Status != OnlineStatus::Unknown)
            co_await Pause(IsOnline() ? onlinePause : offlinePause, slice, token);
        int failures = 0, confirmations = 0;
        while (true) {
            const bool isReachable = eng::Web::current().isReachable();
            const bool hasAnswer = isReachable
                && (co_await AnyAnswers(settings.m_PrimaryProbeUrls, probe, token)
                    || co_await AnyAnswers(settings.m_BackupProbeUrls, probe, token));
            failures = hasAnswer ? 0 : std::min(failures + 1, failuresNeeded);
            confirmations = hasAnswer ? std::min(confirmations + 1, confirmationsNeeded) : 0;
            if (confirmations == confirmationsNeeded)
                SetStatus(OnlineStatus::Online);
            else if (!isReachable || failures == failuresNeeded)
                SetStatus(OnlineStatus::Offline);
            // While a player is online, each lost answer makes the next question come sooner.
            co_await Pause(IsOnline() ? onlinePause / (failures + 1) : offlinePause, slice, token);
        }
    }

    OnlineStatus m_Status = OnlineStatus::Unknown;
    std::optional<eng::CancelSource> m_Loop;
};

const RegisterService<ConnectivityService> Registered;

} // namespace
} // namespace Corvane
