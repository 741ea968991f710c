#include "framework/Condition.h"
#include "offers/vip/VipSystemService.h"

namespace Corvane {

class ConditionVipPassActive final : public Condition {
    DESCRIBED(ConditionVipPassActive, Condition)
    FIELD(VipPassSettingId, m_PassId);
    FIELD(bool, m_IsActive) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<VipSystemService>().IsPassActive(m_PassId) == m_IsActive;
    }
};

/// Something of a pass, or of one that has ended, is to be claimed.
class ConditionVipRewardWaits final : public Condition {
    DESCRIBED(ConditionVipRewardWaits, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<VipSystemService>().HasAnyRewardsReady();
    }
};

} // namespace Corvane
