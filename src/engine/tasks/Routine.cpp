/*
 * Runs coroutines that belong to components: run() takes a new one to its first wait, then step()
 * and endFrame() resume those whose wait is over. Routines that await each other form a chain
 * through `caller`, and `innermost` in the shared record names the one to resume; awaiting moves
 * it inwards, ending moves it back out. A pause writes its wait into that record, where
 * isWaitOver() reads it in later frames. While m_depth is above 0 entries are only marked as
 * stopped, and removeEnded() takes them out when the outermost call is done.
 */
#include "engine/tasks/Routine.h"

#include "engine/base/Log.h"

namespace eng {

struct RunningRoutine {
    uint64_t id = 0;
    Handle<Component> owner;
    uint32_t timesSwitchedOff = 0; // of the owner's object at the start
    std::optional<Routine> routine;
    // Empty once the outermost routine has ended, which is how resume() tells an end from another
    // wait.
    Routine::Coroutine innermost;
    RoutineWait wait;
    double waitEnd = 0;
    int64_t waitFrame = 0;
    bool isResuming = false;
    bool isStopped = false;

    bool isOrphan() const
    {
        // The count catches an object that was switched off and on again between two steps, when
        // isActive() is true again.
        return !owner.exists() || !owner->object().isActive()
            || owner->object().timesSwitchedOff() != timesSwitchedOff;
    }
    bool isWaitOver() const
    {
        const Time& time = Time::current();
        switch (wait.kind) {
        case RoutineWait::Kind::Step:
            return time.frame() > waitFrame;
        case RoutineWait::Kind::GameTime:
            // With seconds(2) begun in frame 10 at game time 5, waitEnd is 7: it's over in the
            // first later frame whose game time is at least 7. The frame check makes even 0
            // seconds last until the next frame.
            return time.frame() > waitFrame && time.gameTime() >= waitEnd;
        case RoutineWait::Kind::RealTime:
            return time.frame() > waitFrame && time.sinceStart() >= waitEnd;
        case RoutineWait::Kind::EndOfFrame:
            // Only endFrame() ends this wait, by looking at its kind.
            return false;
        case RoutineWait::Kind::Object:
            if (time.frame() == waitFrame || wait.object->waiting())
                return false;
            // Before the routine goes on, since it may await the same object again at once.
            wait.object->reset();
            return true;
        }
        return true;
    }
};

Routine::Coroutine Routine::await_suspend(Coroutine caller)
{
    promise_type& own = m_coroutine.promise();
    own.run = caller.promise().run;
    own.caller = caller;
    own.run->innermost = m_coroutine;
    // The awaited routine starts in the same step, and when it pauses, control returns straight to
    // resume().
    return m_coroutine;
}

void Routine::await_resume() const
{
    if (const auto& failure = m_coroutine.promise().failure)
        std::rethrow_exception(failure);
}

std::coroutine_handle<> Routine::promise_type::End::await_suspend(Coroutine ended) const noexcept
{
    const promise_type& promise = ended.promise();
    // For the outermost routine this stores an empty handle, and the no-op coroutine below hands
    // control back to resume(). The ended frame stays suspended until its Routine destroys it, so
    // its failure can still be read.
    promise.run->innermost = promise.caller;
    return promise.caller ? std::coroutine_handle<>(promise.caller) : std::noop_coroutine();
}

void Routine::promise_type::Pause::await_suspend(Coroutine coroutine) const
{
    RunningRoutine& run = *coroutine.promise().run;
    const Time& time = Time::current();
    run.wait = wait;
    run.waitFrame = time.frame();
    run.waitEnd
        = wait.seconds + (wait.kind == RoutineWait::Kind::RealTime ? time.sinceStart() : time.gameTime());
}

Routines::Routines() = default;
Routines::~Routines() = default;

RoutineId Routines::run(Component& owner, Routine routine)
{
    if (!owner.object().isActive()) {
        logError("a routine can't start on an inactive object", &owner);
        return {};
    }
    if (m_spare.empty())
        m_spare.push_back(std::make_unique<RunningRoutine>());
    auto running = std::move(m_spare.back());
    m_spare.pop_back();
    *running = {};
    // Ids start at 1, so the empty id that a refused start returns matches no routine.
    running->id = ++m_lastId;
    running->owner = &owner;
    running->timesSwitchedOff = owner.object().timesSwitchedOff();
    running->innermost = routine.m_coroutine;
    routine.m_coroutine.promise().run = running.get();
    running->routine.emplace(std::move(routine));
    // Stays valid while the list grows or the entry moves to m_spare, because the record itself
    // lies on the heap.
    RunningRoutine& started = *running;
    m_running.push_back(std::move(running));
    resume(started);
    return {started.id};
}

void Routines::resume(RunningRoutine& running)
{
    ++m_depth;
    running.isResuming = true;
    running.innermost.resume();
    running.isResuming = false;
    if (!running.innermost) {
        running.isStopped = true;
        // A nested failure is rethrown in its caller, so one that nobody caught ends up in the
        // outermost promise.
        if (const auto failure = running.routine->m_coroutine.promise().failure)
            reportFailure(failure, running.owner.get());
    }
    // Also for a routine that was stopped while it ran: stopThose() left its frame alone, and now
    // that it's suspended it can be destroyed.
    if (running.isStopped)
        running.routine.reset();
    --m_depth;
    removeEnded();
}

void Routines::removeEnded()
{
    if (m_depth > 0)
        return;
    size_t kept = 0;
    for (auto& running : m_running) {
        // Order is kept. With A, a stopped B and C, B goes to m_spare, C swaps into place 1 and
        // the list is cut to 2.
        if (running->isStopped)
            m_spare.push_back(std::move(running));
        else
            std::swap(m_running[kept++], running);
    }
    m_running.resize(kept);
}

template <class Fits> void Routines::stopThose(Fits&& fits)
{
    ++m_depth; // what a routine holds ends with it, and may stop others
    // The size is asked anew each time, so entries added by destructors during the loop are looked
    // at too.
    for (size_t i = 0; i < m_running.size(); ++i) {
        RunningRoutine& running = *m_running[i];
        if (!fits(running))
            continue;
        running.isStopped = true;
        if (!running.isResuming) // stopped from inside, it still runs to its next wait
            running.routine.reset();
    }
    --m_depth;
    removeEnded();
}

void Routines::stop(RoutineId id)
{
    stopThose([id](const RunningRoutine& running) { return running.id == id.value; });
}

void Routines::stopAll(const Component& owner)
{
    stopThose([&owner](const RunningRoutine& running) { return running.owner.get() == &owner; });
}

bool Routines::isRunning(RoutineId id) const
{
    // A stopped entry may stay in the list until m_depth is back at 0, hence the second check.
    return std::any_of(m_running.begin(), m_running.end(),
        [id](const auto& running) { return running->id == id.value && !running->isStopped; });
}

void Routines::step()
{
    ++m_depth;
    const size_t count = m_running.size(); // those that start meanwhile had their first step already
    for (size_t i = 0; i < count; ++i) {
        RunningRoutine& running = *m_running[i];
        if (running.isStopped)
            continue;
        // Orphans are found here, not when the object is switched off, so what they hold lives
        // until this step.
        if (running.isOrphan()) {
            running.isStopped = true;
            running.routine.reset();
            continue;
        }
        bool over = false;
        guard(running.owner.get(), [&] { over = running.isWaitOver(); });
        if (over)
            resume(running);
    }
    --m_depth;
    removeEnded();
}

void Routines::endFrame()
{
    ++m_depth;
    const size_t count = m_running.size();
    for (size_t i = 0; i < count; ++i) {
        RunningRoutine& running = *m_running[i];
        // No frame check here: a wait begun in this frame's step() ends in the same frame. One
        // begun during this loop waits for the next call, as each entry is visited once. Orphans
        // are left for step() to end.
        if (!running.isStopped && running.wait.kind == RoutineWait::Kind::EndOfFrame && !running.isOrphan())
            resume(running);
    }
    --m_depth;
    removeEnded();
}

} // namespace eng
