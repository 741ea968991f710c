#pragma once

#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"
#include "quests/awards/AwardUserData.h"

#include <optional>

namespace Corvane {

/// Counts for the player's awards of one family, in battle as elsewhere, and pays for each tier.
class AwardService : public IStarteableWithContext, public IActivate, public UsesContext {
public:
    void OnStart(IContext& context) override;
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override;
    void Activate() override { }

    std::vector<const Award*> GetAwards() const; // in the order of their settings
    bool CanSomethingBeClaimed() const;
    std::optional<RewardInfo> ClaimReward(const AwardSettingId& award); // none: nothing is due

protected:
    struct Family {
        const SettingsCollection<AwardSetting>& Settings;
        AwardUserData& Data;
    };
    virtual Family GetFamily(IContext& context) const = 0;

private:
    template <class NewCount> void Count(const NewCount& newCount);
    void OnDeed(const Deed& deed);

    std::vector<AwardSettingId> m_Settings; // of those that are given
    AwardUserData* m_AwardUserData = nullptr;
};

/// What players work on all their life.
class AchievementService final : public AwardService {
    Family GetFamily(IContext& context) const override;
};

/// Feats that few manage.
class MedalService final : public AwardService {
    Family GetFamily(IContext& context) const override;
};

} // namespace Corvane
