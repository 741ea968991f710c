#include "framework/commands/CommandProcessor.h"

#include "core/Clockwork.h"
#include "core/ICrashService.h"
#include "engine/tasks/Join.h"

namespace Corvane {

namespace {

std::string NameOf(const Command& command)
{
    return eng::className(typeid(command));
}

} // namespace

CommandProcessor::CommandProcessor(IContext& context)
    : m_Context(context)
    , m_CrashService(context.Service<ICrashService>())
{
}

void CommandProcessor::Register(Item command)
{
    if (command->Events.empty()) {
        eng::logError(
            "Command without category or event will not be registered and executed. " + command->ToString());
        return;
    }
    command->SetContexts(m_Context);
    for (const CommandEventId& event : command->Events) {
        std::vector<Item>& commands = m_EventCommands[event];
        const auto place = std::upper_bound(commands.begin(), commands.end(), command,
            [](const Item& a, const Item& b) { return a->Priority > b->Priority; });
        commands.insert(place, command);
    }
}

void CommandProcessor::Process(const CommandEventId& eventId)
{
    for (const Item& command : CommandsOf(eventId))
        if (Holds(*command) && !IsInQueueOrRunning(command))
            m_CommandQueue.push_back(command);
    ExecuteNext();
}

eng::Task<> CommandProcessor::TryExecuteFirstCommand(CommandEventId eventId)
{
    for (const Item& command : CommandsOf(eventId))
        if (Holds(*command)) {
            co_await Execute(command);
            co_return;
        }
}

void CommandProcessor::SetBlocking(bool isBlocked)
{
    m_BlockingProcess = isBlocked;
    ExecuteNext();
}

void CommandProcessor::ForgetWaitingNews()
{
    std::erase_if(m_CommandQueue, [](const Item& command) { return command->IsNews; });
}

std::vector<CommandProcessor::Item> CommandProcessor::CommandsOf(const CommandEventId& eventId) const
{
    const auto found = m_EventCommands.find(eventId);
    return found == m_EventCommands.end() ? std::vector<Item>() : found->second;
}

bool CommandProcessor::Holds(const Command& command) const
{
    if (command.IsNews && (m_HasToldNews || m_NewsHolders > 0))
        return false;
    bool holds = false;
    eng::guard(nullptr, [&] { holds = command.IsNeeded() && IsTrue(command.Condition, m_Context); });
    return holds;
}

bool CommandProcessor::IsInQueueOrRunning(const Item& command) const
{
    return command == m_RunningCommand
        || std::find(m_CommandQueue.begin(), m_CommandQueue.end(), command) != m_CommandQueue.end();
}

void CommandProcessor::ExecuteNext()
{
    while (!m_RunningCommand && !m_BlockingProcess && !m_CommandQueue.empty()) {
        const Item command = m_CommandQueue.front();
        m_CommandQueue.pop_front();
        if (!Holds(*command))
            continue;
        m_RunningCommand = command;
        eng::detach(Run(command));
    }
}

eng::Task<> CommandProcessor::Run(Item command)
{
    co_await Execute(command);
    if (command->Blocking)
        m_CommandQueue.clear();
    if (!command->Repeatable)
        Remove(command);
    m_RunningCommand = nullptr;
    ExecuteNext();
}

eng::Task<> CommandProcessor::Execute(Item command)
{
    const eng::CancelToken end = m_End.token();
    m_HasToldNews |= command->IsNews;
    try {
        eng::Task<> work;
        {
            const Clockwork change; // no player has asked for what it does at once
            work = command->ExecuteAsync();
        }
        co_await eng::attach(std::move(work), end);
    } catch (...) {
        end.throwIfCancelled(); // the processor is gone
        const std::exception_ptr failure = std::current_exception();
        if (!eng::isCancelled(failure))
            m_CrashService.LogException(failure, "CommandExecute: " + NameOf(*command));
    }
}

void CommandProcessor::Remove(const Item& command)
{
    for (const CommandEventId& event : command->Events)
        std::erase(m_EventCommands[event], command);
}

} // namespace Corvane
