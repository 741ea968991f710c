#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

class UnitCardUnlockTokenSetting;
class UnitInventoryItem;

/// The player's cards, as far as runs and the inventory ask for them. Every unit of the settings has one.
class ICardService : public virtual Locatable {
public:
    /// The weapon of the next run, by its item's id. -1: there is none, and no run can start.
    virtual int GetEquipped() const = 0;
    /// Its card, with level, pieces and attribute growth; none for a unit that isn't in the settings' list.
    virtual const UnitInventoryItem* GetCard(const UnitSettingId& unit) const = 0;
    virtual bool IsUnlocked(const UnitSettingId& unit) const = 0;
    /// The player's strongest weapon, if it does clearly more damage than the one in hand; else empty.
    virtual UnitSettingId GetBetterWeapon() const = 0;
    /// Whether the player can pay for its next level. The highest level isn't asked for: see
    /// BaseUnitSetting::ReachedMaxLevel.
    virtual bool CanLevelUp(int itemUid) const = 0;
    /// Unlocks the token's unit and gives so many pieces of its card. The caller saves.
    virtual void UseUnlockToken(const UnitCardUnlockTokenSetting& token, int count) = 0;
};

} // namespace Corvane
