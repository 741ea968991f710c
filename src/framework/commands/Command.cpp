#include "framework/commands/Command.h"

#include "core/ICrashService.h"

namespace Corvane {

Command::Command(const BaseCommandSetup& setup)
    : Priority(setup.CmdPriority)
    , Events(setup.Events)
    , Repeatable(setup.Repeatable)
    , Blocking(setup.Blocking)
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
    m_ContextProvider = context.Services().Get<IContextProvider>();
    m_CrashService = context.Services().Require<ICrashService>();
    OnGameContexts(context);
    if (Condition)
        Condition->SetContexts(context);
}

bool Command::PrepareAndAsk() const
{
    if (Condition)
        Condition->Prepare();
    return CanExecute();
}

bool Command::CanExecute() const
{
    return !Condition || Condition->IsTrue();
}

eng::Task<> Command::ExecuteAsync()
{
    try {
        co_await OnExecuteAsync();
    } catch (...) {
        m_CrashService->LogException(std::current_exception(),
            ExceptionBehaviour::ThrowExceptionInEditorOthersJustSendLog,
            "CommandExecute: " + eng::className(typeid(*this)));
    }
}

} // namespace Corvane
