#include "framework/Condition.h"
#include "quests/profile/IUserProfileService.h"

namespace Corvane {

/// The player owns something to wear that he hasn't looked at.
class ConditionNewLook final : public Condition {
    DESCRIBED(ConditionNewLook, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& profile = context.Service<IUserProfileService>();
        return std::ranges::any_of(AllProfileParts, [&](ProfilePart part) {
            return std::ranges::any_of(profile.GetAll(part), [&](const ItemSettingsID& item) {
                return profile.Owns(part, item) && profile.IsNew(part, item);
            });
        });
    }
};

} // namespace Corvane
