#include "framework/Condition.h"
#include "inbox/messages/MessageCenterService.h"

namespace Corvane {

ENUMERATION(WaitingMessage, Any, Gift, NewWithoutGift)

/// A message is new, or its reward waits.
class ConditionMessageWaits final : public Condition {
    DESCRIBED(ConditionMessageWaits, Condition)
    FIELD(WaitingMessage, m_Which) = WaitingMessage::Any;

    bool Holds(const IContext& context) const override
    {
        const auto& letters = context.Service<MessageCenterService>();
        if (m_Which == WaitingMessage::Any)
            return letters.HasAnyNotification();
        const bool hasGift = letters.GetNewestGift().has_value();
        return m_Which == WaitingMessage::Gift ? hasGift : !hasGift && letters.HasAnyNotification();
    }
};

} // namespace Corvane
