#include "cloud/account/FirebaseSetting.h"
#include "cloud/account/ICloudAccount.h"
#include "cloud/account/IdentityClient.h"
#include "core/Lifecycle.h"
#include "engine/data/Crypto.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/tasks/Time.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

constexpr std::string_view CanUploadId = "FirebaseCanUpload";
constexpr int Allowed = 666; // any number above 0 is as good
constexpr int Timeout = 15; // seconds for each request: the start waits for the saved game
constexpr double TokenReserve = 60; // seconds before its end at which a token is renewed

/// Signs the player in to the cloud with an account that follows from the platform's user id. Without a
/// project, an id of the platform or an answer the player stays signed out, and plays on.
class FirebaseService final : public IFirebaseService,
                              public ICloudAccount,
                              public IInitializeWithContext,
                              public UsesContext {
public:
    // --- IFirebaseService
    eng::Task<> CheckIntegrity() override { return eng::finished(); } // libraries are linked, not installed
    void CreateApp() override
    {
        m_App = CloudApp::Load();
        if (!m_App.Exists())
            eng::logInfo("no cloud is set: the player is saved on this device alone");
    }
    void Init(bool debugUser, bool) override
    {
        m_IsReadOnly = debugUser;
        m_User.reset();
    }
    eng::Task<> SignIn(std::string userIdentifier, std::string debugUserUID, bool authenticated) override
    {
        m_IsAuthenticated = authenticated;
        m_AuthCode = std::move(userIdentifier);
        m_DebugUserUID = std::move(debugUserUID);
        if (authenticated && Settings<FirebaseSetting>().EnableSignIn)
            co_await SignInAgain();
    }
    std::string GetPlayerMark() const override
    {
        constexpr size_t Length = 8; // enough for a family; the code itself is a secret
        return CanSignIn() ? eng::toHex(eng::sha1(eng::bytesOf(m_AuthCode))).substr(0, Length) : "";
    }

    // --- ICloudAccount
    bool IsSigned() const override { return m_User.has_value(); }
    std::string GetUserId() const override
    {
        if (!m_User)
            return std::string(NoUserId);
        return m_IsReadOnly && !m_DebugUserUID.empty() ? m_DebugUserUID : m_User->Id;
    }
    bool IsReadOnly() const override { return m_IsReadOnly; }
    std::string GetCloudAddress() const override { return m_App.DatabaseUrl; }
    void AllowUpload() override
    {
        if (HasPermission())
            return;
        eng::Preferences::current().set(CanUploadId, Allowed);
        eng::Preferences::current().save();
    }
    bool MayUpload() const override { return HasCloud() && (HasPermission() || IsSigned() || m_HadNoAnswer); }
    bool CanSignIn() const override
    {
        return m_IsAuthenticated && HasCloud() && Settings<FirebaseSetting>().EnableSignIn;
    }

    eng::Task<CloudSignIn> SignInAgain() override
    {
        m_User.reset();
        if (!HasCloud() || m_AuthCode.empty())
            co_return CloudSignIn::NoAccount;
        // Accounts that exist were made with exactly these two.
        const std::string mail = m_AuthCode + "@" + Settings<FirebaseSetting>().m_Mail, password = m_AuthCode;
        const IdentityClient accounts(m_App);
        try {
            std::optional<CloudUser> user = co_await accounts.SignIn(mail, password);
            if (!user && m_IsAuthenticated && HasPermission() && !m_IsReadOnly)
                user = co_await accounts.CreateUser(mail, password);
            m_User = std::move(user);
        } catch (const eng::Error& error) {
            if (error.kind() != eng::ErrorKind::Network)
                throw;
            eng::logWarning(error.what());
            m_HadNoAnswer = true;
            co_return CloudSignIn::NoAnswer;
        }
        m_HadNoAnswer = false;
        if (!m_User)
            co_return CloudSignIn::NoAccount;
        eng::logInfo("signed in to the cloud as " + m_User->Id);
        co_return CloudSignIn::Done;
    }
    void SignOut() override { m_User.reset(); }

    eng::Task<FirebaseRestClient> OpenDatabase() override
    {
        if (m_User && m_User->ExpiresAt - TokenReserve < eng::sinceStart())
            co_await Renew(m_User->IdToken);
        if (!m_User)
            throw eng::Error(eng::ErrorKind::Network, "Database is unavailable or read-only.");
        co_return FirebaseRestClient({.ServiceUri = m_App.DatabaseUrl,
            .AuthToken = m_User->IdToken,
            .RenewAuthToken = [this](std::string refused) { return Renew(std::move(refused)); },
            .RequestTimeoutSeconds = Timeout});
    }

    void DeInitialize() override { SignOut(); }

private:
    /// The token in place of that one, which others may have renewed meanwhile. None when the account is
    /// refused as well: the player is signed out then.
    eng::Task<std::string> Renew(std::string old)
    {
        const auto isCurrent = [&] { return m_User && m_User->IdToken == old; };
        if (isCurrent()) {
            std::optional<CloudUser> user = co_await IdentityClient(m_App).Refresh(*m_User);
            if (isCurrent())
                m_User = std::move(user);
        }
        co_return m_User ? m_User->IdToken : "";
    }

    bool HasCloud() const { return m_App.Exists() && !Settings<FirebaseSetting>().m_Mail.empty(); }
    static bool HasPermission() { return eng::Preferences::current().integer(CanUploadId, -1) > 0; }

    CloudApp m_App;
    std::optional<CloudUser> m_User;
    bool m_IsReadOnly = false;
    bool m_IsAuthenticated = false; // the platform knows the player
    bool m_HadNoAnswer = false; // to the last sign-in
    std::string m_AuthCode; // opens the account: never into a log
    std::string m_DebugUserUID;
};

const RegisterService<FirebaseService> Registered;

} // namespace
} // namespace Corvane
