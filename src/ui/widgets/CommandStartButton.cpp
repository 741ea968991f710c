#include "framework/IContext.h"
#include "framework/commands/ICommandService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Raises a command event.
class CommandStartButton final : public ActionButtonWidget {
    DESCRIBED(CommandStartButton, ActionButtonWidget)
    FIELD(CommandEventId, m_Event);
    ICommandService* m_CommandService = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_CommandService = context.Services().Require<ICommandService>();
    }
    eng::Task<> Act() override
    {
        if (!m_Event.IsValid())
            eng::logError("Event is not set!!!", this);
        else
            m_CommandService->ProcessEvent(m_Event);
        return eng::finished();
    }
};

} // namespace Corvane
