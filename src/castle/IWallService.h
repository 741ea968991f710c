#pragma once

#include "battle/agents/wall/WallDefendedBase.h"
#include "castle/CastleIds.h"
#include "castle/wall/WallSkinSetting.h"

namespace Corvane {

/// Knows the wall that the player has.
class IWallService : public virtual Locatable {
public:
    virtual WallSetup GetWallSetup() const = 0; // for the next run
    virtual WallSkinSettingsId GetEquipped() const = 0;
    virtual int GetWallLevel() const = 0; // from 1
    /// The attacks that it makes by itself.
    virtual std::vector<WallAttackSetup> GetActiveWallSkillsForCurrentWall(int wallLevel) const = 0;
};

} // namespace Corvane
