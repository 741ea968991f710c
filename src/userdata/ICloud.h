#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <string>

// What the game asks of the platform's sign-in and of the cloud that keeps a copy of the saved player.
namespace Corvane {

class IAuthenticateService : public virtual Locatable {
public:
    /// Ends when the platform has answered; with a known player it need not wait for that.
    virtual eng::Task<> Authenticate(bool forceWaitForAuthenticate) = 0;
    virtual bool IsAuthenticated() const = 0;
    /// The platform has named another player after the known one had gone on: it is his castle that is
    /// played, and nothing is saved before the next start.
    virtual bool IsSomebodyElse() const = 0;
    virtual std::string GetAuthCode() const = 0; // the user id; throws "Missing User ID!!!" without one
    virtual void Save() = 0; // keeps the id for the next start
};

/// The player's account in the cloud.
class IFirebaseService : public virtual Locatable {
public:
    virtual eng::Task<> CheckIntegrity() = 0; // throws when the platform lacks what the cloud needs
    virtual void CreateApp() = 0;
    virtual void Init(bool debugUser, bool hasDebugIdentifier) = 0;
    virtual eng::Task<> SignIn(std::string userIdentifier, std::string debugUserUID, bool authenticated) = 0;
    /// Tells players apart who could have accounts, also before they do and without a net. Empty for guests,
    /// and where there is no cloud: a castle belongs to the device then, whoever signs in on the platform.
    virtual std::string GetPlayerMark() const = 0;
};

/// Hears that the player is about to delete everything.
class IUserChange : public virtual Locatable {
public:
    virtual void OnBeforeUserDelete() = 0;
};

/// Has something of the player in the cloud, beside the saved game.
class ICloudBelongings : public virtual Locatable {
public:
    virtual eng::Task<> DeleteInCloud() = 0; // throws when anything may be left
};

enum class CloudSave {
    Done, // the cloud holds it now
    Refused,
    ChangedMeanwhile, // another device has written since the copy was last loaded or saved here
};

/// The cloud copy of the saved document.
class IUserDatabaseProvider : public virtual Locatable {
public:
    virtual eng::Task<CloudSave> SaveUserData(std::string json) = 0;
    virtual eng::Task<std::string> LoadUserData() = 0; // empty without a copy
    virtual std::string GetUserId() const = 0; // "NoFireBaseId" while nobody is signed in
    virtual bool IsSigned() const = 0;
    virtual std::string GetAddress() const = 0; // tells one cloud from another; empty without any
    virtual bool CanUpload() const = 0;
    virtual void SetupUser(bool basicUploadCondition, bool isPayer) = 0; // either allows uploads, for good
    virtual bool CanSave() const = 0; // false: saves do nothing at all
};

} // namespace Corvane
