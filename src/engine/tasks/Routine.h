#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Time.h"
#include "engine/tasks/Waiters.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <vector>

namespace eng {

/// Asked once a frame by the routine that waits for it; reset when the wait is over, so that it can be used
/// again.
class WaitObject {
public:
    virtual ~WaitObject() = default;
    virtual bool waiting() = 0;
    virtual void reset() { }
};

/// A coroutine that belongs to a component and goes on one step a frame. It ends with its component or when
/// its object is switched off, and doesn't come back. It may wait for:
///     co_await nextStep();          the next frame
///     co_await seconds(2);          game time; 0 lasts one frame
///     co_await realSeconds(2);
///     co_await endOfFrame();
///     co_await OtherRoutine();      goes on in the same step; its failure arrives here
///     co_await waitObject;
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    explicit Routine(Coroutine coroutine)
        : m_coroutine(coroutine)
    {
    }
    Routine(Routine&& other) noexcept
        : m_coroutine(std::exchange(other.m_coroutine, {}))
    {
    }
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(m_coroutine, other.m_coroutine);
        return *this;
    }
    ~Routine()
    {
        if (m_coroutine)
            m_coroutine.destroy();
    }

    // --- awaiting one from another
    bool await_ready() const { return false; }
    Coroutine await_suspend(Coroutine caller);
    void await_resume() const;

private:
    friend class Routines;
    Coroutine m_coroutine;
};

/// What the innermost coroutine of a running routine waits for.
struct RoutineWait {
    enum class Kind { Step, GameTime, RealTime, EndOfFrame, Object };
    Kind kind = Kind::Step;
    double seconds = 0;
    WaitObject* object = nullptr;
};

inline RoutineWait nextStep()
{
    return {};
}
inline RoutineWait seconds(double game)
{
    return {RoutineWait::Kind::GameTime, game, nullptr};
}
inline RoutineWait realSeconds(double real)
{
    return {RoutineWait::Kind::RealTime, real, nullptr};
}
inline RoutineWait endOfFrame()
{
    return {RoutineWait::Kind::EndOfFrame, 0, nullptr};
}

struct RunningRoutine;

struct Routine::promise_type {
    RunningRoutine* run = nullptr;
    Coroutine caller;
    std::exception_ptr failure;

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    struct End {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine ended) const noexcept;
        void await_resume() const noexcept { }
    };
    End final_suspend() const noexcept { return {}; }
    void return_void() const { }
    void unhandled_exception() { failure = std::current_exception(); }

    struct Pause {
        RoutineWait wait;
        bool await_ready() const { return false; }
        void await_suspend(Coroutine coroutine) const;
        void await_resume() const { }
    };
    Pause await_transform(RoutineWait wait) const { return {wait}; }
    Pause await_transform(WaitObject& object) const { return {{RoutineWait::Kind::Object, 0, &object}}; }
    Routine&& await_transform(Routine&& other) const { return std::move(other); }

    static void* operator new(size_t size) { return allocateFrame(size); }
    static void operator delete(void* frame, size_t size) { freeFrame(frame, size); }
};

/// Names a running routine; harmless to keep.
struct RoutineId {
    uint64_t value = 0;
};

/// All running routines. The engine owns it and steps it after the tasks' update point.
class Routines : public Single<Routines> {
public:
    Routines();
    ~Routines();

    /// Runs at once up to its first wait. On an inactive object it logs an error and starts nothing.
    RoutineId run(Component& owner, Routine routine);
    void stop(RoutineId id);
    void stopAll(const Component& owner);
    bool isRunning(RoutineId id) const;

    void step();
    void endFrame();

private:
    void resume(RunningRoutine& run);
    template <class Fits> void stopThose(Fits&& fits);
    void removeEnded();
    std::vector<std::unique_ptr<RunningRoutine>> m_running, m_spare;
    uint64_t m_lastId = 0;
    int m_depth = 0; // of steps on the way: the list keeps its places meanwhile
};

inline RoutineId run(Component& owner, Routine routine)
{
    return Routines::current().run(owner, std::move(routine));
}
inline void stop(RoutineId id)
{
    Routines::current().stop(id);
}
inline void stopAll(const Component& owner)
{
    Routines::current().stopAll(owner);
}

} // namespace eng
