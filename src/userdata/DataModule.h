#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Writes the whole document.
class IUserSave : public virtual Locatable {
public:
    /// Asks for a write at the end of this frame, once for all who ask: what one tap changes reaches the disk
    /// whole or not at all. While a battle goes on the write waits until it pauses or ends.
    virtual void Save() = 0;
    /// At once, every module, and a copy to the cloud: before and after a run, and when the app may be
    /// closed.
    virtual void SaveNow() = 0;
    /// Whether all that has changed up to now is on the disk, and safe from a damage to the save: for stores,
    /// which must not forget an order earlier.
    virtual eng::Task<bool> Saved() = 0;
};

/// Where a module stands in the saved document. Versions count from 1 without gaps.
struct SavedSlot {
    std::string_view Key;
    int Version = 1;
};

/// What one feature saves of the player. Call `Save` after a change that must not be lost, `MarkAsDirty`
/// after one that may wait for the next write. The document owns it; it is found through IContext::UserData
/// from OnStart on.
class DataModule : public virtual Locatable {
    DESCRIBED(DataModule)
    FIELD(
        std::string, Module); // the cloud user that it belongs to; empty until the first save while signed in

public:
    virtual SavedSlot Slot() const = 0;

    void MarkAsDirty();
    void Save();

    const std::string& GetModule() const { return Module; }
    /// Takes an owner if it has none; false when it belongs to another one.
    bool CheckModule(std::string_view module);

private:
    friend class DataModuleLoader;
    bool m_Dirty = false;
    bool m_IsPlayed = false; // somebody but a clock has marked it since it was packed
    IUserSave* m_UserSave = nullptr;
};

/// What a later version of a module takes over from the one before it.
class IDataMigration {
public:
    virtual void MigrateData(DataModule& oldData) = 0;

protected:
    ~IDataMigration() = default;
};

/// A module of a later version, made from that of the version just before it.
template <class OldModule> class MigratingDataModule : public DataModule, public IDataMigration {
    DESCRIBED_TEMPLATE(MigratingDataModule, DataModule)
public:
    void MigrateData(DataModule& oldData) final
    {
        Migrate(dynamic_cast<OldModule&>(oldData));
        MarkAsDirty();
    }

protected:
    virtual void Migrate(OldModule& oldData) = 0;
};

} // namespace Corvane
