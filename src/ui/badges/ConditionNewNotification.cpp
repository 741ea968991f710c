#include "framework/Condition.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {

/// There is something new of one of these kinds: for badges on the way there.
class ConditionNewNotification final : public Condition {
    DESCRIBED(ConditionNewNotification, Condition)
    FIELD(std::vector<NewNotificationSettingID>, m_Notifications);

    bool Holds(const IContext& context) const override
    {
        const auto& badges = context.Service<INewNotificationService>();
        return std::ranges::any_of(m_Notifications,
            [&](const NewNotificationSettingID& kind) { return badges.HasNotification(kind); });
    }
};

} // namespace Corvane
