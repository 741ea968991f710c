#include "inbox/delivery/InboxMessage.h"

#include <algorithm>

namespace Corvane {

const DeferredInboxMessage* InboxReadState::FindPending(int64_t sequence) const
{
    const auto found = std::ranges::find_if(Pending,
        [sequence](const DeferredInboxMessage& pending) { return pending.Message.Sequence == sequence; });
    return found == Pending.end() ? nullptr : &*found;
}

bool InboxReadState::HasReference(int64_t sequence) const
{
    return std::ranges::any_of(References,
        [sequence](const InboxReference& reference) { return reference.Message.Sequence == sequence; });
}

void InboxReadState::AddGift(int64_t sequence, const ItemList& items)
{
    constexpr size_t most = 50;
    Gifts.push_back({sequence, items});
    if (Gifts.size() > most)
        Gifts.erase(Gifts.begin());
}

void InboxReadState::AddReference(const InboxMessage& message, std::string_view outcome, int most)
{
    if (HasReference(message.Sequence))
        return;
    InboxReference& added = References.emplace_back();
    added.Message = message;
    added.Outcome = outcome;
    std::ranges::sort(References, std::greater(),
        [](const InboxReference& reference) { return reference.Message.Sequence; });
    if (References.size() > static_cast<size_t>(most))
        References.pop_back();
}

} // namespace Corvane
