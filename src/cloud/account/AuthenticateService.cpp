#include "cloud/account/IPlatformGameServices.h"
#include "core/ICrashService.h"
#include "core/LogOnce.h"
#include "engine/base/Caught.h"
#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/dialogs/IDialogService.h"
#include "userdata/ICloud.h"

#include <algorithm>

namespace Corvane {
namespace {

constexpr std::string_view UserKey = "UserKey";
constexpr std::string_view NoServiceUserKey = "NSAU_417_"; // how ids begin that no platform has given
constexpr double Patience = 30; // real seconds for the platform's answer

/// As the cloud's accounts take it.
std::string Cleaned(std::string id)
{
    for (const auto& [from, to] : {std::pair(':', '.'), std::pair('/', '_'), std::pair('+', '-')})
        std::ranges::replace(id, from, to);
    return id;
}

/// Signs the player in to the platform's game service, and keeps the one id that everything in the cloud
/// hangs on. Without the service, or when it refuses, the device makes an id of its own. The id opens the
/// cloud account: it never reaches a log.
class AuthenticateService final : public IAuthenticateService, public UsesContext {
public:
    eng::Task<> Authenticate(bool forceWaitForAuthenticate) override
    {
        m_UserId = Stored();
        const bool isPlatformId = !m_UserId.empty() && !m_UserId.starts_with(NoServiceUserKey);
        if (!Service<IPlatformGameServices>().IsAvailable()) {
            m_TellThatThereIsNone();
            m_IsAuthenticated = false;
            UseLocalId();
            co_return;
        }
        const eng::Task<> answer = SignIn();
        if (isPlatformId && !forceWaitForAuthenticate)
            m_IsAuthenticated = true; // the known player goes on, and the answer may come when it likes
        else
            co_await answer;
    }
    bool IsAuthenticated() const override { return m_IsAuthenticated; }
    bool IsSomebodyElse() const override { return m_IsSomebodyElse; }
    std::string GetAuthCode() const override
    {
        if (m_UserId.empty())
            throw eng::Error(eng::ErrorKind::InvalidState, "Missing User ID!!!");
        return m_UserId;
    }
    void Save() override
    {
        if (Stored() != m_UserId)
            Service<ICrashService>().LogException(FailureOf("Saved ID is different!!!"));
        if (!m_UserId.empty())
            Store();
    }

private:
    static std::string Stored() { return eng::Preferences::current().text(UserKey); }
    void Store() const
    {
        eng::Preferences::current().set(UserKey, m_UserId);
        eng::Preferences::current().save();
    }

    void UseLocalId()
    {
        m_UserId = Stored();
        if (!m_UserId.empty())
            return;
        m_UserId = Cleaned(std::string(NoServiceUserKey) + eng::Guid::random().toShortText()
            + eng::Guid::random().toShortText());
        Store();
    }

    /// The platform may draw a window over the game.
    static eng::Task<> Ask(
        IPlatformGameServices& platform, std::shared_ptr<std::optional<std::string>> player)
    {
        *player = co_await eng::within(Patience, platform.SignIn());
    }
    eng::Task<> SignIn()
    {
        const auto player = std::make_shared<std::optional<std::string>>();
        try {
            co_await Service<IDialogService>().StartAction("PlatformSignIn",
                [&platform = Service<IPlatformGameServices>(), player] { return Ask(platform, player); });
        } catch (...) {
            const std::exception_ptr failure = eng::caughtFailure();
            if (eng::kindOf(failure) == eng::ErrorKind::TimeOut)
                eng::logWarning("the game service signs nobody in: " + eng::describe(failure));
            else
                Service<ICrashService>().LogException(failure, "signing in on the platform");
        }
        if (!*player || (*player)->empty()) {
            UseLocalId();
            co_return;
        }
        const std::string id = Cleaned(**player);
        m_IsSomebodyElse |= m_IsAuthenticated && id != m_UserId;
        m_UserId = id;
        m_IsAuthenticated = true;
        if (Stored() != m_UserId)
            Store();
    }

    const LogOnce m_TellThatThereIsNone{"there is no game service: the player stays on this device"};
    std::string m_UserId;
    bool m_IsAuthenticated = false, m_IsSomebodyElse = false;
};

const RegisterService<AuthenticateService> Registered;

} // namespace
} // namespace Corvane
