#include "cloud/CloudApp.h"
#include "cloud/config/IRemoteConfigService.h"
#include "core/Lifecycle.h"
#include "core/LinkText.h"
#include "core/LocalDataUtility.h"
#include "device/BuilderData.h"
#include "engine/data/Clock.h"
#include "engine/data/Guid.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/tasks/Join.h"
#include "engine/web/Web.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "platform/IPrivacyService.h"

#include <algorithm>

namespace Corvane {
namespace {

constexpr std::string_view LastFetchAppVersionKey = "Corvane.RemoteConfig.LastFetchAppVersion";
constexpr std::string_view InstanceKey = "Corvane.RemoteConfig.Instance";
constexpr std::string_view CacheKey = "RemoteConfig";
constexpr double FetchTimeout = 8; // seconds
constexpr int64_t FreshFor = 3600; // seconds in which the server isn't asked again

using Values = eng::OrderedMap<std::string, std::string>;

/// What the server said last, and when.
struct FetchedConfig {
    DESCRIBED(FetchedConfig)
    FIELD(eng::DateTime, FetchedAt); // UTC of the device
    FIELD(std::string, AppId); // of the cloud that said it: no other one means it
    FIELD(Values, Entries);
};

std::optional<bool> ToBool(std::string_view text)
{
    const auto isAmong = [&](std::initializer_list<const char*> words) {
        return std::ranges::any_of(
            words, [&](const char* word) { return eng::equalIgnoringAsciiCase(text, word); });
    };
    if (isAmong({"1", "true", "t", "yes", "y", "on"}))
        return true;
    if (isAmong({"0", "false", "f", "no", "n", "off", ""}))
        return false;
    return {};
}

/// Fetches at the start, at most once an hour and always for a new version of the game: values of an older
/// one never pass for this one's.
class RemoteConfigService final : public IRemoteConfigService, public IInitializeWithContext {
public:
    /// The cloud knows the device by a lasting number: without consent nothing is asked.
    void Initialize(IContext& context) override
    {
        m_Privacy = &context.Service<IPrivacyService>();
        m_Privacy->Changed.add({this, &RemoteConfigService::ForgetWithoutConsent});
        ForgetWithoutConsent();
        if (m_Privacy->Allows().CanCollectAnalytics())
            m_Fetch = Fetch(CloudApp::Load(), m_Life.token());
    }
    void DeInitialize() override { m_Life.cancel(); }

    eng::Task<bool> EnsureActivated(eng::CancelToken token) override
    {
        if (!m_Active) {
            try {
                co_await eng::attach(m_Fetch, std::move(token));
            } catch (const eng::Error& error) { // who is in a hurry gets what there is
                if (error.kind() != eng::ErrorKind::Cancelled)
                    throw;
            }
        }
        if (!m_Active) {
            m_Active = m_Fetched;
            m_WasTrusted = m_IsTrusted;
            eng::logInfo(
                "[RemoteConfigService] Activated, trusted=" + std::string(m_WasTrusted ? "True" : "False"));
        }
        co_return m_WasTrusted;
    }

    std::optional<std::string> TryGetString(std::string_view key) const override
    {
        const std::string* value = m_Active ? m_Active->Entries.find(std::string(key)) : nullptr;
        return value ? std::optional(*value) : std::nullopt;
    }
    std::optional<bool> TryGetBool(std::string_view key) const override
    {
        const std::optional<std::string> text = TryGetString(key);
        const std::optional<bool> value = text ? ToBool(*text) : std::nullopt;
        if (text && !value)
            eng::logWarning(
                "[RemoteConfigService] '" + std::string(key) + "' is not a boolean: '" + *text + "'.");
        return value;
    }
    std::vector<std::string> KeysWithPrefix(std::string_view prefix) const override
    {
        std::vector<std::string> keys;
        if (m_Active)
            for (const auto& [key, value] : m_Active->Entries)
                if (key.starts_with(prefix))
                    keys.push_back(key);
        return keys;
    }

private:
    void ForgetWithoutConsent()
    {
        if (m_Privacy->Allows().CanCollectAnalytics())
            return;
        eng::Preferences::current().remove(InstanceKey);
        eng::Preferences::current().save();
    }

    eng::Task<> Fetch(CloudApp app, eng::CancelToken life)
    {
        if (!app.Exists() || app.ProjectId.empty())
            co_return;
        eng::Preferences& preferences = eng::Preferences::current();
        const std::string version = BuilderData::GetInstance().GetVersionText();
        LocalDataUtility::LoadObject(m_Fetched, CacheKey);
        m_IsTrusted = preferences.text(LastFetchAppVersionKey) == version && m_Fetched.AppId == app.AppId;
        const double age = (eng::now() - m_Fetched.FetchedAt).totalSeconds();
        if (m_IsTrusted && age >= 0 && age < FreshFor)
            co_return;

        if (!preferences.has(InstanceKey))
            preferences.set(InstanceKey, eng::Guid::random().toShortText());
        const eng::Json body = eng::Json::object({{"appInstanceId", preferences.text(InstanceKey)},
            {"appId", app.AppId}, {"appVersion", version}, {"platformVersion", "Linux"}});
        const eng::WebAnswer answer = co_await eng::Web::current().send(
            {.url = app.UrlOf("firebaseremoteconfig.googleapis.com") + "/v1/projects/"
                    + ToLinkText(app.ProjectId) + "/namespaces/firebase:fetch?key=" + ToLinkText(app.ApiKey),
                .method = "POST",
                .headers = {{"Content-Type", "application/json"}},
                .body = body.toText(),
                .timeout = FetchTimeout},
            life);
        if (!answer.isSuccess()) {
            eng::logWarning("[RemoteConfigService] Fetch did not succeed: " + answer.error);
            co_return;
        }
        try {
            m_Fetched = Read(answer.body);
            m_Fetched.AppId = app.AppId;
        } catch (const eng::Error&) {
            eng::logWarning("[RemoteConfigService] Fetch did not succeed: the answer is nonsense");
            co_return;
        }
        m_IsTrusted = true;
        LocalDataUtility::SaveObject(m_Fetched, CacheKey);
        preferences.set(LastFetchAppVersionKey, version);
        eng::logInfo("[RemoteConfigService] Fetch ok, " + std::to_string(m_Fetched.Entries.size())
            + " key(s) in the template.");
    }

    /// Throws for anything but an answer to our question. Without entries there is no template.
    static FetchedConfig Read(const std::string& text)
    {
        const eng::Json json = eng::Json::parse(text, CacheKey);
        json["state"].asText();
        FetchedConfig config;
        config.FetchedAt = eng::now();
        if (const eng::Json* entries = json.find("entries"))
            for (const auto& [key, value] : entries->members())
                config.Entries[key] = value.asText();
        return config;
    }

    IPrivacyService* m_Privacy = nullptr;
    eng::CancelSource m_Life;
    eng::Task<> m_Fetch = eng::finished();
    FetchedConfig m_Fetched;
    std::optional<FetchedConfig> m_Active;
    bool m_IsTrusted = false, m_WasTrusted = false;
};

const RegisterService<RemoteConfigService> Registered;

} // namespace
} // namespace Corvane
