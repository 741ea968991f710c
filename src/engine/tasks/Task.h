#pragma once

#include "engine/tasks/Cancel.h"
#include "engine/tasks/Outcome.h"

#include <functional>
#include <vector>

namespace eng {

template <class T> class TaskPromise;

/// Asynchronous work as a coroutine. It starts at once, runs up to its first real wait and may end without
/// costing a frame. It lives until it ends, held or not; many may await it, also afterwards. A failure
/// reaches each awaiter; one that nobody awaits is reported. Parameters by value, no captures in a coroutine
/// lambda, and after every wait ask the handles again.
template <class T = void> class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise<T>;

    Task() = default;
    explicit Task(promise_type& promise)
        : m_promise(&promise)
    {
        promise.hold();
    }
    Task(const Task& other)
        : m_promise(other.m_promise)
    {
        if (m_promise)
            m_promise->hold();
    }
    Task(Task&& other) noexcept
        : m_promise(std::exchange(other.m_promise, nullptr))
    {
    }
    Task& operator=(Task other) noexcept
    {
        std::swap(m_promise, other.m_promise);
        return *this;
    }
    ~Task()
    {
        if (m_promise)
            m_promise->letGo();
    }

    bool pending() const { return m_promise && m_promise->outcome.isPending(); }

    class Awaiter {
    public:
        Awaiter(Task task, bool takes)
            : m_task(std::move(task))
            , m_takes(takes)
        {
        }
        bool await_ready() const { return !m_task.pending(); }
        void await_suspend(std::coroutine_handle<> coroutine)
        {
            m_task.m_promise->outcome.wait(m_waiter, coroutine);
        }
        T await_resume()
        {
            if constexpr (std::is_void_v<T>) {
                if (m_task.m_promise)
                    m_task.m_promise->outcome.result();
            } else {
                if (!m_task.m_promise)
                    throw Error(ErrorKind::InvalidState, "awaiting a task that was never started");
                if constexpr (std::is_copy_constructible_v<T>)
                    if (!m_takes)
                        return m_task.m_promise->outcome.result();
                return std::move(m_task.m_promise->outcome.result());
            }
        }

    private:
        Task m_task;
        Waiter m_waiter;
        bool m_takes; // nobody else can ask for the result any more
    };
    Awaiter operator co_await() const& { return Awaiter(*this, false); }
    Awaiter operator co_await() &&
    {
        const bool last = m_promise && m_promise->isHeldOnce();
        return Awaiter(std::move(*this), last);
    }

private:
    promise_type* m_promise = nullptr;
};

template <class T> class TaskPromiseBase {
public:
    Outcome<T> outcome;

    std::suspend_never initial_suspend() const noexcept { return {}; }
    struct End {
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<TaskPromise<T>> coroutine) const noexcept
        {
            coroutine.promise().outcome.resumeWaiters();
            coroutine.promise().letGo();
        }
        void await_resume() const noexcept { }
    };
    End final_suspend() const noexcept { return {}; }
    void unhandled_exception() { outcome.fail(std::current_exception()); }

    void hold() { ++m_holders; }
    void letGo()
    {
        if (--m_holders > 0)
            return;
        outcome.reportIfUnseen();
        std::coroutine_handle<TaskPromise<T>>::from_promise(static_cast<TaskPromise<T>&>(*this)).destroy();
    }
    bool isHeldOnce() const { return m_holders - (outcome.isPending() ? 1 : 0) <= 1; }

    static void* operator new(size_t size) { return allocateFrame(size); }
    static void operator delete(void* frame, size_t size) { freeFrame(frame, size); }

private:
    int m_holders = 1; // the running coroutine itself
};

template <class T> class TaskPromise : public TaskPromiseBase<T> {
public:
    Task<T> get_return_object() { return Task<T>(*this); }
    template <class Result> void return_value(Result&& result)
    {
        this->outcome.succeed(std::forward<Result>(result));
    }
};
template <> class TaskPromise<void> : public TaskPromiseBase<void> {
public:
    Task<void> get_return_object() { return Task<void>(*this); }
    void return_void() { outcome.succeed({}); }
};

/// Lets a task run by itself. Its failure goes to `onError`, or to the common handler.
template <class T> void detach(Task<T> task, std::function<void(std::exception_ptr)> onError = {})
{
    if (!onError)
        return; // what nobody awaits is reported when it ends
    const Task<> watcher = [](Task<T> work, std::function<void(std::exception_ptr)> tell) -> Task<> {
        try {
            co_await std::move(work);
        } catch (...) {
            if (!isCancelled(std::current_exception()))
                tell(std::current_exception());
        }
    }(std::move(task), std::move(onError));
}

/// A task that has ended already.
template <class T> Task<T> finished(T result)
{
    co_return result;
}
inline Task<> finished()
{
    co_return;
}

} // namespace eng
