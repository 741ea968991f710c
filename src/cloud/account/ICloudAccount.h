#pragma once

#include "cloud/database/FirebaseRestClient.h"
#include "core/Locatable.h"

namespace Corvane {

enum class CloudSignIn {
    Done,
    NoAccount, // so the cloud has nothing of this player
    NoAnswer, // that counts: nobody knows
};

/// What services may do in the cloud in the player's name.
class ICloudAccount : public virtual Locatable {
public:
    static constexpr std::string_view NoUserId = "NoFireBaseId";

    virtual bool IsSigned() const = 0;
    virtual std::string GetUserId() const = 0; // NoUserId while nobody is signed in
    virtual bool IsReadOnly() const = 0; // a developer looks at somebody's account
    virtual std::string GetCloudAddress() const = 0; // of its database; empty without one

    /// Uploads need the player's permission, which lasts until the account is deleted. Who is signed in has
    /// given it on some device, and so may have whoever got no answer: that is to be found out.
    virtual void AllowUpload() = 0;
    virtual bool MayUpload() const = 0; // false without a cloud
    virtual bool CanSignIn() const = 0; // there is a cloud, and the platform knows the player

    virtual eng::Task<CloudSignIn> SignInAgain() = 0; // as the player of the last sign-in
    virtual void SignOut() = 0;
    /// The database with the player's rights; the client lasts for one step. Throws while nobody is signed
    /// in.
    virtual eng::Task<FirebaseRestClient> OpenDatabase() = 0;
};

} // namespace Corvane
