#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "framework/IContext.h"
#include "userdata/DataModule.h"

namespace Corvane {

class IUser : public virtual Locatable {
public:
    virtual DependencyLocator& GetDataLocator() = 0;
    virtual bool HasLocalUserData() const = 0;
    /// The cloud copy, or the local one when that is newer. Never throws: without any it is a new player.
    virtual eng::Task<> Load(bool useLocalSave) = 0;
    virtual void Migrate(IContext& gameContext) = 0;
    /// A newer version of the game has saved the player: nothing that is done in this one is kept.
    virtual bool IsOfNewerBuild() const = 0;
    /// The last save didn't reach this device's disk, which may be full. The next one tries again.
    virtual bool HasSaveFailed() const = 0;
};

class IUserIds : public virtual Locatable {
public:
    virtual std::string GetUserDataId() const = 0;
    virtual std::string GetAnalyticsUserId() const = 0;
};

/// Tells when a change has reached the cloud: read `SaveRevision` before it, and wait for the next one.
class IUserCloudSync : public virtual Locatable {
public:
    virtual int SaveRevision() const = 0;
    virtual bool IsSaveUploaded(int saveRevision) const = 0;
    /// The cloud has a save that this device must not replace; the next start of the game takes it.
    virtual bool IsUploadBlocked() const = 0;
    eng::Notice<> SaveUploaded;
};

/// Saves of this player from other devices, or from this one, that gave way to a newer one. What was paid for
/// there must not be lost with them.
class IReplacedSaves : public virtual Locatable {
public:
    virtual std::vector<std::string> TakeReplacedSaves() = 0; // each once
    eng::Notice<> SaveReplaced;
};

/// Copies what it knows of a run into its saved module just before the document is saved.
class IUserSerialization : public virtual Locatable {
public:
    virtual void OnBeforeSerialize() = 0;
};

} // namespace Corvane
