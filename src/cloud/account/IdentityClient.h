#pragma once

#include "cloud/CloudApp.h"
#include "engine/web/Web.h"

#include <optional>

namespace Corvane {

/// Somebody who is signed in to the cloud.
struct CloudUser {
    std::string Id;
    std::string IdToken, RefreshToken; // secrets
    double ExpiresAt = 0; // the id token, in real seconds since the start
};

/// Signs in to the cloud's accounts over their REST interface. No answer at all is thrown as a `Network`
/// error; a refusal is none, and the log has its reason.
class IdentityClient {
public:
    explicit IdentityClient(CloudApp app)
        : m_App(std::move(app))
    {
    }

    eng::Task<std::optional<CloudUser>> SignIn(std::string mail, std::string password) const;
    eng::Task<std::optional<CloudUser>> CreateUser(std::string mail, std::string password) const;
    eng::Task<std::optional<CloudUser>> Refresh(CloudUser user) const; // with a new id token

private:
    CloudApp m_App;
};

} // namespace Corvane
