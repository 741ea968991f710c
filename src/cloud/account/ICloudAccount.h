#pragma once

#include "cloud/database/FirebaseRestClient.h"
#include "core/Locatable.h"

namespace Corvane {

/// What services may do in the cloud in the player's name.
class ICloudAccount : public virtual Locatable {
public:
    static constexpr std::string_view NoUserId = "NoFireBaseId";

    virtual bool IsSigned() const = 0;
    virtual std::string GetUserId() const = 0; // NoUserId while nobody is signed in
    virtual bool IsReadOnly() const = 0; // a developer looks at somebody's account

    /// Uploads need the player's permission, which lasts until the account is deleted; who is signed in has
    /// given it on some device.
    virtual void AllowUpload() = 0;
    virtual bool MayUpload() const = 0; // false without a cloud
    /// Whether there is a cloud that knows this player, signed in or not.
    virtual bool HasAccount() const = 0;
    virtual bool CanSignIn() const = 0; // there is a cloud, and the platform knows the player

    /// Signs in anew as the player of the last sign-in; false when that fails.
    virtual eng::Task<bool> SignInAgain() = 0;
    virtual void SignOut() = 0;
    /// The database with the player's rights; the client lasts for one step. Throws while nobody is signed
    /// in.
    virtual eng::Task<FirebaseRestClient> OpenDatabase() = 0;
};

} // namespace Corvane
