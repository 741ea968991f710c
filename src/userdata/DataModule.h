#pragma once

#include "core/Locatable.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Saves the whole document.
class IUserSave : public virtual Locatable {
public:
    /// A forced save packs every module and is uploaded at once; an unforced one does what is due.
    virtual void Save(bool forced) = 0;
};

/// Where a module stands in the saved document. Versions count from 1 without gaps.
struct SavedSlot {
    std::string_view Key;
    int Version = 1;
};

/// What one feature saves of the player. Mark it dirty after each change; save it when the change must reach
/// the disk soon. The document owns it; it is found through IContext::UserData from OnStart on.
class DataModule : public virtual Locatable {
    DESCRIBED(DataModule)
    FIELD(
        std::string, Module); // the cloud user that it belongs to; empty until the first save while signed in

public:
    virtual SavedSlot Slot() const = 0;

    void MarkAsDirty() { m_Dirty = true; }
    void Save(bool sendSaveToUser);

    const std::string& GetModule() const { return Module; }
    /// Takes an owner if it has none; false when it belongs to another one.
    bool CheckModule(std::string_view module);

private:
    friend class DataModuleLoader;
    bool m_Dirty = false;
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
