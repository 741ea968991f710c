#include "framework/Condition.h"
#include "inbox/messages/MessageCenterService.h"

namespace Corvane {

/// A message is new, or its reward waits.
class ConditionMessageWaits final : public Condition {
    DESCRIBED(ConditionMessageWaits, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<MessageCenterService>().HasAnyNotification();
    }
};

} // namespace Corvane
