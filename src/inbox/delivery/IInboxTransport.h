#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "inbox/delivery/InboxMessage.h"
#include "inbox/delivery/InboxSignature.h"

#include <optional>

namespace Corvane {

/// A span of an inbox, both ends included.
struct InboxRange {
    std::string InboxId;
    int64_t First = 1, Last = INT32_MAX;
};

/// Where the inboxes are. Lost connections are thrown as `Network` errors.
class IInboxTransport : public virtual Locatable {
public:
    virtual std::string GetAccountId() const = 0; // whose inbox is open now; empty: nobody's
    virtual InboxSignature Verify(const InboxPlace& place, const eng::Json& message) const = 0;

    /// The first messages of the range, so many at most; none when there is no such inbox.
    virtual eng::Task<std::optional<InboxPage>> FetchAsync(InboxRange range, int limit) = 0;
    /// Whether the server itself says that this generation has nothing there.
    virtual eng::Task<bool> IsEmptyAsync(InboxRange range, std::string generation) = 0;
    /// Takes a message off the player's own inbox; one that has changed meanwhile stays.
    virtual eng::Task<> DeletePersonalAsync(InboxPlace place, std::string envelopeJson) = 0;
};

} // namespace Corvane
