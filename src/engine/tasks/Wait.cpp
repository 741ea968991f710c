/*
 * Parks coroutines in one list per frame point and resumes them when reach() is told of that
 * point, or earlier through cancelled(). A wait leaves its list before its coroutine goes on,
 * because resuming may destroy the wait.
 */
#include "engine/tasks/Wait.h"

namespace eng {

void FrameWait::await_suspend(std::coroutine_handle<> waiting)
{
    coroutine = waiting;
    FrameWaits::current().m_waits[static_cast<size_t>(m_point)].add(static_cast<Waiter&>(*this));
    m_token.listen(*this);
}

void FrameWait::cancelled()
{
    m_wasCancelled = true;
    // Does nothing when cancelAll() has taken it out already.
    Waiter::unlink();
    coroutine.resume();
}

void FrameWaits::reach(FramePoint point)
{
    LinkList& waits = m_waits[static_cast<size_t>(point)];
    LinkList now; // who comes meanwhile waits for the next time
    now.takeAll(waits);
    LinkList staying;
    // A resumed coroutine may destroy waits that are still in `now` or `staying`; they unlink
    // themselves, so the loop doesn't meet them.
    while (Link* link = now.takeFirst()) {
        auto* wait = static_cast<FrameWait*>(static_cast<Waiter*>(link));
        if (!wait->isOver()) {
            staying.add(*link);
            continue;
        }
        wait->forget();
        wait->coroutine.resume();
    }
    staying.takeAll(waits); // the older ones stay in front
    waits.takeAll(staying);
}

void FrameWaits::cancelAll()
{
    constexpr int Patience = 100; // rounds, for those who wait again
    for (int round = 0; round < Patience; ++round) {
        LinkList now;
        for (LinkList& waits : m_waits)
            now.takeAll(waits);
        if (now.isEmpty())
            return;
        while (Link* link = now.takeFirst()) {
            auto* wait = static_cast<FrameWait*>(static_cast<Waiter*>(link));
            wait->forget();
            // await_resume() then throws in the coroutine, which unwinds or catches it and may
            // wait again, hence the rounds.
            wait->cancelled();
        }
    }
    logError("some tasks wait on though the program ends");
}

} // namespace eng
