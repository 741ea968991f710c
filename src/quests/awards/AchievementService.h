#pragma once

#include "core/Lifecycle.h"
#include "inventory/RewardInfo.h"
#include "quests/awards/AchievementUserData.h"

#include <optional>

namespace Corvane {

class IInventoryController;

/// Counts for the player's awards, in battle as elsewhere, and pays for each tier.
class AchievementService final : public IInitializeWithContext, public IStarteableWithContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;

    std::vector<const Award*> GetAwards() const; // in the order of their settings
    bool CanSomethingBeClaimed() const;
    std::optional<RewardInfo> ClaimReward(const AwardSettingId& award); // none: nothing is due

private:
    template <class NewCount> void Count(const NewCount& newCount);
    void OnDeed(const Deed& deed);

    IContext* m_Context = nullptr;
    IInventoryController* m_InventoryController = nullptr;
    AchievementUserData* m_AwardUserData = nullptr;
};

} // namespace Corvane
