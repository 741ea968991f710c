#pragma once

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "core/Messages.h"
#include "inventory/RewardInfo.h"

#include <optional>

namespace Corvane {

/// Counts the enemies that the player defeats, and rewards it.
class IBestiaryService : public virtual Locatable {
public:
    struct Progress {
        int TotalKills = 0;
        int Goal = -1; // of all kills, for the present tier; none after the last
        int Tier = 1; // the present one
        const ItemList* Rewards = nullptr; // its own
        bool HasReward = false; // that waits

        int TowardsGoal() const { return std::min(TotalKills, Goal); }
    };
    virtual Progress GetProgress(const EnemySettingId& enemy) const = 0;
    virtual std::optional<RewardInfo> ClaimReward(const EnemySettingId& enemy) = 0; // none: nothing is due

    virtual int GetDiscoveredEnemyCount() const = 0;
    virtual EnemySettingId GetDiscoveredByIndex(int index) const = 0; // in the order of their first defeat
    /// In a class, or in all for None.
    virtual bool CanSomethingBeClaimed(EnemyBestiaryClass classType) const = 0;
    virtual bool WasOpened() const = 0; // its screen
    virtual void SetOpened() = 0;
};

namespace BestiaryMessages {
inline const MessageChannel<const EnemySettingId&> CLAIM_BESTIARY("CLAIM_BESTIARY", 32);
inline const MessageChannel<> VISIT_BESTIARY("VISIT_BESTIARY", 41); // its page is shown
} // namespace BestiaryMessages

} // namespace Corvane
