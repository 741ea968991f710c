#pragma once

#include "castle/buildings/OldResourceSystemUserData.h"
#include "core/Deadline.h"

namespace Corvane {

ENUMERATION(ResourceStatus, None, InActive, InProgress, Active) // Active: it waits for the player

/// A piece that a building makes, or has made.
struct ResourceData {
    DESCRIBED(ResourceData)
    FIELD(ResourcesSettingId, m_SettingsId);
    FIELD(ResourceStatus, m_Status) = ResourceStatus::InProgress;
    FIELD(Deadline, m_TimeLeft); // until it is finished, then until it spoils. The largest: it doesn't

    bool IsFinished() const { return m_Status == ResourceStatus::Active; }
};

/// One building, and what happens to it as time passes. All times are UTC.
struct ResourceVendorData {
    DESCRIBED(ResourceVendorData)
    FIELD(ResourcesVendorSettingId, m_VendorId);
    FIELD(ResourceVendorState, m_State) = ResourceVendorState::Locked;
    FIELD(int, m_VendorLevel) = 1;
    FIELD(bool, m_UpgradeInProgress) = false;
    FIELD(Deadline, m_TimeLeft); // until it is built, or the upgrade done
    FIELD(std::vector<ResourceData>, m_Resources); // the finished ones, then the one in progress

    const ResourceVendorUpgradeData& Level() const { return m_VendorId->GetUpgradeData(m_VendorLevel); }
    int CountFinished() const;
    bool IsFullOfCharged() const { return CountFinished() >= Level().StorageCapacity; }
    const ResourceData* InProgress() const; // none while the store is full
    float GetPieceProgress(eng::DateTime now) const; // of the one in progress, from 0 to 1
    eng::DateTime GetTimeUntilFull() const; // the smallest when it is

    void Open(eng::DateTime now); // it begins to work
    bool Advance(eng::DateTime now); // whether anything has changed
    bool MendTimes(eng::DateTime now); // of a clock that ran ahead. Whether there were any
    void CompleteUpgrade(eng::DateTime when, eng::DateTime now);
    void FinishNext(); // the piece in progress, or one more when there is none. It never spoils
    int TakeFinished(); // all of them
    bool TakeFinished(size_t index); // false: that one isn't finished

private:
    std::vector<ResourceData>::iterator FindSpoiled(eng::DateTime now); // the first that did
    bool Produce(eng::DateTime until, eng::DateTime now);
    void AddFinished(eng::DateTime now);
};

class ResourceSystemUserData final : public MigratingDataModule<OldResourceSystemUserData> {
    DESCRIBED(ResourceSystemUserData, MigratingDataModule<OldResourceSystemUserData>)
public:
    FIELD(std::vector<ResourceVendorData>, m_Vendors);

    SavedSlot Slot() const override { return {"ResourceSystemUserData", 2}; }

private:
    void Migrate(OldResourceSystemUserData& old) override;
};

} // namespace Corvane
