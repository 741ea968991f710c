#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/CastleSetting.h"
#include "inventory/InventorySource.h"

namespace Corvane {

/// What others ask of the campaign. Arena, dungeon and empire stages belong to castles too, whose progress
/// isn't saved.
class ICastleService : public virtual Locatable {
public:
    virtual CastleSettingId GetCastleSettingId(const StageSettingId& stage) const = 0;
    /// What the player has chosen for the main castle; all others are normal.
    virtual StageDifficulty GetSelectedDifficulty(const CastleSettingId& castle) const = 0;
    virtual InventorySource GetStageSource(StageDifficulty difficulty) const = 0;
    virtual int GetStageNumber(const StageSettingId& stage) const = 0; // from 1 in its castle
    virtual bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    virtual bool IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const
        = 0; // all stars
    virtual int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    /// The number of the last stage that is open at the normal difficulty, whichever the player has chosen.
    virtual int GetMainCastleProgressionLevel() const = 0;
};

} // namespace Corvane
