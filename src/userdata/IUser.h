#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "framework/IContext.h"
#include "userdata/DataModule.h"

namespace Corvane {

class UserDocument;

/// What has become of the save that this device had.
enum class LocalSaveFate {
    Played, // or there was none
    OfNewerBuild, // a newer version of the game has saved it: nothing that is done in this one is kept
    Unreadable, // the disk doesn't give it out now: it stays as it is, and nothing is kept either
    Restored, // it was damaged, and an older one is played
    Lost, // it was damaged, and there was no other
    GaveWay, // it is another castle than the one that this player has in the cloud
};

class IUser : public virtual Locatable {
public:
    virtual DependencyLocator& GetDataLocator() = 0;
    virtual bool HasLocalUserData() const = 0;
    /// The cloud copy, or the local one when that is better. Without any it is a new player.
    virtual eng::Task<> Load(bool useLocalSave) = 0;
    virtual void Migrate(IContext& gameContext) = 0;
    virtual LocalSaveFate GetLocalSaveFate() const = 0; // of this start
    /// False: nothing that is done in this run will be there after the next start.
    virtual bool IsKept() const = 0;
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
    /// The cloud has this castle, as far as the device has heard; perhaps not its last save.
    virtual bool IsInCloud() const = 0;
    /// It had it, and the player has deleted it on another device. Nothing is sent before `SaveInCloud`.
    virtual bool IsGoneFromCloud() const = 0;
    virtual void SaveInCloud() = 0; // at once
    eng::Notice<> SaveUploaded;
};

/// Hears of each save of this player, from another device or from this one, that has given way to the one
/// that is played. What was paid for or given there must not be lost with it.
class IReplacedSaves : public virtual Locatable {
public:
    eng::Notice<const UserDocument&> SaveReplaced; // once the game has started
};

/// Copies what it knows of a run into its saved module just before the document is saved.
class IUserSerialization : public virtual Locatable {
public:
    virtual void OnBeforeSerialize() = 0;
};

} // namespace Corvane
