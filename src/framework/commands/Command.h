#pragma once

#include "engine/tasks/Task.h"
#include "framework/UsesContext.h"
#include "framework/commands/BaseCommandSetup.h"

#include <memory>

namespace Corvane {

/// Something that happens on command events when its condition holds: a screen opens, a reward is announced.
/// Register it with the ICommandService; commands run one after the other.
class Command : public UsesContext {
public:
    Command() = default;
    explicit Command(const BaseCommandSetup& setup); // the setup must live as long
    Command(const Command&) = delete;
    Command& operator=(const Command&) = delete;
    ~Command() override = default;

    int Priority = 999;
    std::vector<CommandEventId> Events; // fixed once it is registered
    bool Repeatable = false;
    bool Blocking = false; // asked when it ends
    bool IsNews = false;
    const Corvane::Condition* Condition = nullptr; // somebody else's; none: it always holds

    std::string ToString() const; // for messages

    virtual bool IsNeeded() const { return true; } // asked before its condition

    // --- by the command service
    void SetContexts(IContext& context);
    eng::Task<> ExecuteAsync() { return OnExecuteAsync(); }

protected:
    virtual void OnGameContexts(IContext& context) { static_cast<void>(context); }
    virtual eng::Task<> OnExecuteAsync() = 0;
};

} // namespace Corvane
