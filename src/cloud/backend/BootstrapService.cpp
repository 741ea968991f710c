#include "cloud/backend/BackendSetting.h"
#include "cloud/backend/IMinSupportedGameVersion.h"
#include "cloud/backend/WebRequestRunner.h"
#include "cloud/connectivity/IConnectivity.h"
#include "core/ICrashService.h"
#include "core/IFeatureFlagProvider.h"
#include "core/Lifecycle.h"
#include "core/LocalDataUtility.h"
#include "core/Retry.h"
#include "core/SlowWait.h"
#include "core/VersionNumbers.h"
#include "device/BuilderData.h"
#include "engine/data/OrderedMap.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IPlatformUtilities.h"
#include "settings/SettingsManager.h"
#include "userdata/time/ITimeServer.h"

namespace Corvane {
namespace {

constexpr std::string_view StoredConfigKey = "BootstrapConfig";
constexpr double OnlineStatusValidity = 120; // seconds for which the start knows whether there is a net

using Flags = eng::OrderedMap<std::string, bool>;

/// What the backend tells each game at its start.
struct BootstrapConfig {
    DESCRIBED(BootstrapConfig)
    FIELD(std::string, MinSupportedVersion) = "0.0.0";
    FIELD(Flags, FeatureFlags);
};

struct BootstrapAnswer {
    std::string Json; // empty: the backend has none for this game
    std::optional<BootstrapConfig> Config;
    std::optional<eng::DateTime> ServerTime;
    double RealTime = 0; // of the server time, in seconds since the start
};

enum class Reading { Strict, AsFarAsPossible };

std::optional<BootstrapConfig> ReadConfig(const std::string& text, Reading reading)
{
    const eng::Json json = eng::Json::parse(text, StoredConfigKey);
    if (json.isNull())
        return {};
    std::vector<eng::JsonProblem> problems;
    return eng::fromJson<BootstrapConfig>(json,
        {.names = eng::NameMatch::IgnoreCase, .problems = reading == Reading::Strict ? nullptr : &problems});
}

std::optional<BootstrapConfig> LoadStoredConfig()
{
    const std::string text = LocalDataUtility::LoadText(StoredConfigKey).value_or("");
    try {
        return text.empty() ? std::nullopt : ReadConfig(text, Reading::AsFarAsPossible);
    } catch (...) {
        eng::logException(std::current_exception());
        return {};
    }
}

/// The third number is -1 when it's missing, which makes no build obsolete.
eng::Int3 ParseVersion(const std::string& text)
{
    const std::vector<int> numbers = ReadVersionNumbers(text);
    if (!numbers.empty())
        return {numbers[0], numbers[1], numbers.size() > 2 ? numbers[2] : -1};
    if (!text.empty())
        eng::logInfo("BootstrapService: Failed to parse version: " + text);
    return {0, 0, 0};
}

/// Asks the backend once per start which features are on and which versions it still serves. The answer also
/// tells the time and that there is a net. Without one, that of an earlier start holds.
class BootstrapService final : public IFeatureFlagProvider,
                               public ITimeServer,
                               public IInitialConnectivityProvider,
                               public IMinSupportedGameVersion,
                               public IInitializeWithContext,
                               public UsesContext {
public:
    void Initialize(IContext&) override { m_Flow = FetchOrLoad(); }
    void DeInitialize() override { m_Life.cancel(); }

    std::optional<bool> TryGet(std::string_view flag) const override
    {
        if (!m_Config && !std::exchange(m_TriedStored, true))
            m_Config = LoadStoredConfig(); // before this start's answer
        const bool* isOn = m_Config ? m_Config->FeatureFlags.find(std::string(flag)) : nullptr;
        return isOn ? std::optional(*isOn) : std::nullopt;
    }

    eng::Int3 GetMinSupportedGameVersion() const override { return m_MinSupportedVersion; }

    eng::Task<std::optional<eng::DateTime>> GetServerTime() override
    {
        co_await Ready();
        if (!m_ServerTime)
            co_return std::nullopt;
        co_return *m_ServerTime + eng::TimeSpan::ofSeconds(std::max(0., eng::sinceStart() - m_RealTime));
    }

    eng::Task<OnlineStatus> InitialOnlineStatus() override
    {
        co_await Ready();
        if (!eng::Web::current().isReachable())
            co_return OnlineStatus::Offline;
        const bool isFresh = eng::sinceStart() - m_RealTime <= OnlineStatusValidity;
        co_return m_ServerTime&& isFresh ? OnlineStatus::Online : OnlineStatus::Unknown;
    }

private:
    eng::Task<> Ready()
    {
        if (m_Flow.pending())
            co_await WaitUntilWithSlowOperationReport([this] { return !m_Flow.pending(); }, 60,
                Service<ICrashService>(), "BootstrapService", "GetBootstrapConfig");
    }

    eng::Task<> FetchOrLoad()
    {
        const eng::CancelToken life = m_Life.token();
        co_await eng::until([] { return SettingsManager::IsReady(); }, life);
        const BackendSetting& backend = *SettingsManager::Get<BackendSetting>();
        BootstrapAnswer answer;
        if (backend.HasServer()) {
            try {
                answer = co_await RunWithRetries<BootstrapAnswer>([&] { return Fetch(backend, life); },
                    RetryStrategy::Exponential(10, 200, 5000, 2, 0.1f), life);
            } catch (const WebError& error) {
                if (error.Answer().status != 0) // players without a net are no news
                    eng::logWarning(
                        "BootstrapService: Failed to fetch bootstrap config: " + std::string(error.what()));
            } catch (const eng::Error& error) {
                if (error.kind() == eng::ErrorKind::Cancelled)
                    throw;
                eng::logWarning(
                    "BootstrapService: Failed to fetch bootstrap config: " + std::string(error.what()));
            }
        } else {
            eng::logInfo("no backend is set: the game plays on without one");
        }
        m_RealTime = answer.RealTime;
        m_ServerTime = answer.ServerTime;
        if (answer.Config)
            LocalDataUtility::Save(answer.Json, StoredConfigKey);
        m_Config = answer.Config ? answer.Config : LoadStoredConfig();
        m_MinSupportedVersion = m_Config ? ParseVersion(m_Config->MinSupportedVersion) : eng::Int3();
    }

    /// Throws for what another attempt may mend, and for refusals that none can.
    eng::Task<BootstrapAnswer> Fetch(const BackendSetting& backend, eng::CancelToken token) const
    {
        const double start = eng::sinceStart();
        const WebRequestRunner runner = WebRequestRunnerBuilder::ForBackend(backend).Build();
        BootstrapAnswer answer;
        eng::WebAnswer web;
        try {
            web = co_await runner.Send(
                {.url = backend.ProjectUrl()
                        + "/bootstrap?platform=" + Service<IPlatformUtilities>().GetPlatformName()
                        + "&clientVersion=" + BuilderData::GetInstance().GetVersionText()},
                token);
        } catch (const WebError& error) {
            const int status = error.Answer().status;
            if (status < 400 || status > 499 || status == 408 || status == 429)
                throw;
            web = error.Answer();
        }
        if (!web.isSuccess() && web.status != 404) { // it refuses us, and will again
            eng::logWarning("BootstrapService: Failed to fetch bootstrap config: " + web.error);
            co_return answer;
        }
        if (!HttpServerTime::ParseHeader(web))
            throw eng::Error(eng::ErrorKind::InvalidData,
                "Failed to fetch bootstrap config -> invalid Date header: "
                    + std::string(web.header("Date")));
        answer.ServerTime = HttpServerTime::Now(web, start);
        answer.RealTime = eng::sinceStart();
        if (web.isSuccess()) {
            answer.Config = ReadConfig(web.body, Reading::Strict);
            answer.Json = web.body;
        }
        co_return answer;
    }

    eng::CancelSource m_Life;
    eng::Task<> m_Flow;
    mutable std::optional<BootstrapConfig> m_Config;
    mutable bool m_TriedStored = false;
    std::optional<eng::DateTime> m_ServerTime;
    double m_RealTime = 0;
    eng::Int3 m_MinSupportedVersion{0};
};

const RegisterService<BootstrapService> Registered;

} // namespace
} // namespace Corvane
