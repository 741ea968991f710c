#pragma once

#include "framework/UsesContext.h"
#include "inbox/delivery/InboxMessage.h"
#include "inbox/delivery/InboxReward.h"
#include "inbox/delivery/InboxSettings.h"

#include <optional>

namespace Corvane {

/// Decides what becomes of a message, and changes nothing.
class InboxExaminer : public UsesContext {
public:
    /// What has to reach the disk together.
    struct Transition {
        InboxReadState State; // after the message
        std::optional<InboxReward> Reward{};
    };
    enum class Attempt { First, Again };

    /// None when the message has to stay where it is for now: all behind it wait, too. Throws for one that
    /// stops the inbox until its makers have mended it.
    std::optional<Transition> Examine(
        const InboxReadState& before, const InboxMessage& message, Attempt attempt);

    enum class Remains {
        Unread, // a later version of the game may know its key
        Lapsed,
        Done,
    };
    /// What the server still has of a message that was examined.
    Remains GetRemains(const InboxReadState& state, const InboxMessage& message) const;
    /// Whether the message has waited for a key that this version knows.
    bool HasLearntKey(const InboxReadState& state, const DeferredInboxMessage& pending) const;
    void Report(const std::exception_ptr& failure, const std::string& inboxId) const;

private:
    struct Verdict;
    Verdict Judge(const InboxReadState& before, const InboxMessage& message,
        const DeferredInboxMessage* pending, Attempt attempt);
    Verdict JudgeContent(const eng::Json& envelope, const InboxMessage& message,
        const DeferredInboxMessage* pending, Attempt attempt);
    bool Defer(InboxReadState& state, const InboxMessage& message, const Verdict& verdict,
        const DeferredInboxMessage* pending) const;
    eng::DateTime Now() const;
};

} // namespace Corvane
