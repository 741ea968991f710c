/*
 * Keeps an id for the player in the device's preferences. Authenticate must run first, as it loads
 * or makes the id that GetAuthCode hands out; a new one lasts beyond this run only if Save
 * follows.
 */
#include "engine/base/Error.h"
#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "framework/RegisterService.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

constexpr std::string_view UserKey = "UserKey";

/// Stands in for the platform's sign-in, which a desktop hasn't: the player gets an id of this device.
class LocalAuthentication final : public IAuthenticateService {
public:
    eng::Task<> Authenticate(bool) override
    {
        m_UserId = eng::Preferences::current().text(UserKey);
        // A stored id wins, so the player stays the same from one start to the next after a Save.
        if (m_UserId.empty())
            m_UserId = "Local" + eng::Guid::random().toText();
        return eng::finished();
    }
    bool IsAuthenticated() const override { return false; }
    std::string GetAuthCode() const override
    {
        if (m_UserId.empty())
            throw eng::Error(eng::ErrorKind::InvalidState, "Missing User ID!!!");
        return m_UserId;
    }
    void Save() override
    {
        eng::Preferences::current().set(UserKey, m_UserId);
        eng::Preferences::current().save();
    }

private:
    std::string m_UserId;
};

const RegisterService<LocalAuthentication> Registered("AuthenticateService");

} // namespace
} // namespace Corvane
