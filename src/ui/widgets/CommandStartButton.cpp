/*
 * A click hands the configured event to the command service, or logs an error if none is set.
 */
#include "framework/IContext.h"
#include "framework/commands/ICommandService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Raises a command event.
class CommandStartButton final : public ActionButtonWidget {
    DESCRIBED(CommandStartButton, ActionButtonWidget)
    FIELD(CommandEventId, m_Event);

    eng::Task<> Act() override
    {
        if (!m_Event.IsValid())
            eng::logError("Event is not set!!!", this);
        else
            Service<ICommandService>().ProcessEvent(m_Event);
        // Finished at once: the button rests just for the base's milliseconds, not until the
        // command ends.
        return eng::finished();
    }
};

} // namespace Corvane
