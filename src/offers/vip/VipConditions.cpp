#include "framework/Condition.h"
#include "offers/vip/VipSystemService.h"

namespace Corvane {

class ConditionVipPassActive final : public Condition {
    DESCRIBED(ConditionVipPassActive, Condition)
    FIELD(VipPassSettingId, m_PassId);
    FIELD(bool, m_IsActive) = true;
    const VipSystemService* m_Passes = nullptr;

    void OnGameContexts(IContext& context) override { m_Passes = &context.Service<VipSystemService>(); }
    bool OnIsTrue() const override { return m_Passes->IsPassActive(m_PassId) == m_IsActive; }
};

/// Something of a pass, or of one that has ended, is to be claimed.
class ConditionVipRewardWaits final : public Condition {
    DESCRIBED(ConditionVipRewardWaits, Condition)
    const VipSystemService* m_Passes = nullptr;

    void OnGameContexts(IContext& context) override { m_Passes = &context.Service<VipSystemService>(); }
    bool OnIsTrue() const override { return m_Passes->HasAnyRewardsReady(); }
};

} // namespace Corvane
