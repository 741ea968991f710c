#pragma once

#include "engine/tasks/Cancel.h"
#include "framework/commands/Command.h"

#include <deque>
#include <unordered_map>

namespace Corvane {

class ICrashService;

/// Runs commands one after the other: those that an event starts by their priority, behind those that wait
/// already.
class CommandProcessor {
public:
    explicit CommandProcessor(IContext& context);
    CommandProcessor(const CommandProcessor&) = delete;
    CommandProcessor& operator=(const CommandProcessor&) = delete;
    ~CommandProcessor() { m_End.cancel(); }

    void Register(std::shared_ptr<Command> command);
    void Process(const CommandEventId& eventId);
    /// The first command of the event whose condition holds, beside the queue and all its rules.
    eng::Task<> TryExecuteFirstCommand(CommandEventId eventId);
    void SetBlocking(bool isBlocked); // nothing starts meanwhile; what runs goes on
    bool IsBusy() const { return m_RunningCommand || !m_CommandQueue.empty(); }
    void AllowNews() { m_HasToldNews = false; } // one more
    void ChangeNewsHolders(int by) { m_NewsHolders += by; } // none comes while there are any
    void ForgetWaitingNews(); // the player has gone to another scenery: that of the news starts them again

private:
    using Item = std::shared_ptr<Command>;

    std::vector<Item> CommandsOf(const CommandEventId& eventId) const;
    bool Holds(const Command& command) const; // its condition, and there is room for its news
    bool IsInQueueOrRunning(const Item& command) const;
    void ExecuteNext();
    eng::Task<> Run(Item command);
    eng::Task<> Execute(Item command);
    void Remove(const Item& command);

    IContext& m_Context;
    ICrashService& m_CrashService;
    std::unordered_map<CommandEventId, std::vector<Item>> m_EventCommands; // the highest priority first
    std::deque<Item> m_CommandQueue;
    Item m_RunningCommand;
    bool m_BlockingProcess = false;
    bool m_HasToldNews = false;
    int m_NewsHolders = 0;
    eng::CancelSource m_End;
};

} // namespace Corvane
