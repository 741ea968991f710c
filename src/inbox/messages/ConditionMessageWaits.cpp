#include "framework/Condition.h"
#include "inbox/messages/MessageCenterService.h"

namespace Corvane {

/// A message is new, or its reward waits.
class ConditionMessageWaits final : public Condition {
    DESCRIBED(ConditionMessageWaits, Condition)
    const MessageCenterService* m_Messages = nullptr;

    void OnGameContexts(IContext& context) override { m_Messages = &context.Service<MessageCenterService>(); }
    bool OnIsTrue() const override { return m_Messages->HasAnyNotification(); }
};

} // namespace Corvane
