#include "framework/Condition.h"
#include "offers/vip/VipSystemService.h"

namespace Corvane {

/// Something of a pass, or of one that has ended, is to be claimed.
class ConditionVipRewardWaits final : public Condition {
    DESCRIBED(ConditionVipRewardWaits, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<VipSystemService>().HasAnyRewardsReady();
    }
};

} // namespace Corvane
