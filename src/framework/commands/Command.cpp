#include "framework/commands/Command.h"

namespace Corvane {

Command::Command(const BaseCommandSetup& setup)
    : Priority(setup.CmdPriority)
    , Events(setup.Events)
    , Repeatable(setup.Repeatable)
    , Blocking(setup.Blocking)
    , IsNews(setup.IsNews)
    , Condition(setup.Condition.get())
{
}

std::string Command::ToString() const
{
    std::string events;
    for (const CommandEventId& event : Events)
        events += (events.empty() ? "" : " ; ") + event.toText();
    return eng::className(typeid(*this)) + "_P" + std::to_string(Priority) + "_E" + events + "_R"
        + (Repeatable ? "True" : "False") + "_B" + (Blocking ? "True" : "False");
}

void Command::SetContexts(IContext& context)
{
    SetContext(context);
    OnGameContexts(context);
}

} // namespace Corvane
