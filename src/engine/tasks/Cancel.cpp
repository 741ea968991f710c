/*
 * Carries cancellation to listeners and ties one source to each thing's id until that thing ends.
 */
#include "engine/tasks/Cancel.h"

#include "engine/base/Error.h"

#include <unordered_map>

namespace eng {

namespace {

std::unordered_map<uint64_t, CancelSource>& lives()
{
    static std::unordered_map<uint64_t, CancelSource> sources;
    return sources;
}

void endLifeToken(const Thing& thing)
{
    const auto found = lives().find(thing.id());
    if (found == lives().end())
        return;
    // The copy keeps the state alive, and erasing first lets listeners call life() without
    // disturbing this entry.
    const CancelSource source = found->second;
    lives().erase(found);
    source.cancel();
}

} // namespace

void CancelState::cancel()
{
    // Set before the listeners run, so they already see it as cancelled. Each is unlinked before
    // its call.
    m_cancelled = true;
    while (Link* link = m_listeners.takeFirst())
        static_cast<CancelListener*>(link)->cancelled();
}

void CancelToken::throwIfCancelled() const
{
    if (isCancelled())
        throwCancelled();
}

CancelToken life(const Thing& thing)
{
    thing.callAtEnd(&endLifeToken);
    return lives()[thing.id()].token();
}

void throwCancelled()
{
    throw Error(ErrorKind::Cancelled, "cancelled");
}

} // namespace eng
