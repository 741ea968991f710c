#pragma once

#include "engine/data/DateTime.h"
#include "engine/types/Described.h"
#include "inventory/InventoryItemCreateData.h"

#include <string>
#include <vector>

// What the inbox passes on and saves. An inbox is a numbered row of signed messages: each player has one of
// their own, and all of them share another.
namespace Corvane {

enum class InboxKind { Personal, Shared };

struct InboxMessage {
    DESCRIBED(InboxMessage)
    FIELD(int64_t, Sequence) = 0; // from 1
    FIELD(std::string, MessageId);
    FIELD(std::string, EnvelopeJson); // all of it, with its signature
    FIELD(bool, Retired) = false; // taken back: its place is kept
};

/// A part of an inbox, as the server has it.
struct InboxPage {
    std::string Generation; // another one is another inbox, though it has the same name
    InboxKind Kind = InboxKind::Personal;
    int64_t PublishedThrough = 0;
    int64_t RetiredThrough = 0; // nobody needs to look at these any more
    std::vector<InboxMessage> Messages{}; // in their order
};

/// A message that can't take effect yet, and is tried again.
struct DeferredInboxMessage {
    DESCRIBED(DeferredInboxMessage)
    FIELD(InboxMessage, Message);
    FIELD(std::string, Reason);
    FIELD(eng::DateTime, FirstDeferred, eng::storedAs("FirstDeferredUtcTicks"));
    FIELD(eng::DateTime, NextAttempt, eng::storedAs("NextAttemptUtcTicks"));
    FIELD(eng::DateTime, RetryUntil, eng::storedAs("RetryUntilUtcTicks"));
    FIELD(int, AttemptCount) = 0;
};

/// What became of a message that lapsed.
struct InboxReference {
    DESCRIBED(InboxReference)
    FIELD(InboxMessage, Message);
    FIELD(std::string, Outcome);
};

/// What a message has brought: the server forgets it, and another castle of the player may need it yet.
struct InboxGift {
    DESCRIBED(InboxGift)
    FIELD(int64_t, Sequence) = 0;
    FIELD(ItemList, Items);
};

/// How far the player is in one inbox. Every message up to `ExaminedThrough` has had its effect, will never
/// have one, or is in `Pending`.
struct InboxReadState {
    DESCRIBED(InboxReadState)
    FIELD(std::string, InboxId);
    FIELD(std::string, Generation);
    FIELD(int64_t, ExaminedThrough) = 0;
    FIELD(std::vector<DeferredInboxMessage>, Pending);
    FIELD(std::vector<InboxReference>, References); // the latest first
    FIELD(std::vector<InboxGift>, Gifts); // the latest last, and not for ever

    const DeferredInboxMessage* FindPending(int64_t sequence) const;
    bool HasReference(int64_t sequence) const;
    void AddGift(int64_t sequence, const ItemList& items);
    void AddReference(const InboxMessage& message, std::string_view outcome, int most);
};

} // namespace Corvane
