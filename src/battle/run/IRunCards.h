#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

namespace Corvane {

struct MatchData;

/// The choices of cards during a run. Without such a service there are none.
class IRunCards : public virtual Locatable {
public:
    virtual void StartRollSession(const MatchData& match) = 0; // the battle is being prepared
    virtual void EndRollSession() = 0;
    virtual void EnemiesChanged() { } // the next stage brings others, with other bonuses
    /// The weapon comes as the first card of the run. False when there is no card for it.
    virtual eng::Task<bool> SpawnWeaponViaCard(int unitUid) = 0;
    virtual bool ShouldSwitchToRollState() = 0; // a choice is due
    virtual eng::Task<> RollBonuses() = 0; // one choice, until the player has made it; the battle stands
};

} // namespace Corvane
