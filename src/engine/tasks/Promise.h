#pragma once

#include "engine/tasks/Task.h"

#include <memory>

namespace eng {

/// Work whose end comes from outside: a call-back, a tap, another thread's answer. The first result counts.
/// When the last copy goes without one, its waiters are cancelled.
template <class T = void> class Promise {
public:
    Promise()
        : m_holder(std::make_shared<Holder>())
    {
    }

    bool isPending() const { return outcome().isPending(); }
    /// The waiters go on before these return. False when it had ended already.
    bool succeed(ResultOf<T> result = {}) const
    {
        if (!isPending())
            return false;
        const auto state = m_holder->state; // a waiter may drop this very promise
        state->succeed(std::move(result));
        state->resumeWaiters();
        return true;
    }
    bool fail(std::exception_ptr failure) const { return m_holder->fail(std::move(failure)); }
    bool cancel() const { return m_holder->cancel(); }

    Task<T> task() const { return wait(m_holder->state); }

private:
    using State = std::shared_ptr<Outcome<T>>;
    struct Holder { // counts the promises only, not the tasks that wait
        State state = std::make_shared<Outcome<T>>();

        ~Holder() { cancel(); }
        bool cancel() const
        {
            return state->isPending()
                && fail(std::make_exception_ptr(Error(ErrorKind::Cancelled, "cancelled")));
        }
        bool fail(std::exception_ptr failure) const
        {
            if (!state->isPending())
                return false;
            const State kept = state;
            kept->fail(std::move(failure));
            kept->resumeWaiters();
            return true;
        }
    };
    struct Wait {
        Outcome<T>& outcome;
        Waiter waiter{};
        bool await_ready() const { return !outcome.isPending(); }
        void await_suspend(std::coroutine_handle<> coroutine) { outcome.wait(waiter, coroutine); }
        void await_resume() const { }
    };
    Outcome<T>& outcome() const { return *m_holder->state; }
    static Task<T> wait(State state)
    {
        Wait pending{*state};
        co_await pending;
        if constexpr (std::is_void_v<T>)
            state->result();
        else
            co_return state->result();
    }

    std::shared_ptr<Holder> m_holder;
};

} // namespace eng
