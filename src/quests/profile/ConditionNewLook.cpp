#include "framework/Condition.h"
#include "quests/profile/IUserProfileService.h"

namespace Corvane {

/// The player owns something to wear that he hasn't looked at.
class ConditionNewLook final : public Condition {
    DESCRIBED(ConditionNewLook, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<IUserProfileService>().HasNew();
    }
};

} // namespace Corvane
