/*
 * Stores the result or failure of asynchronous work along with its waiters. Storing an outcome
 * resumes nobody: resumeWaiters is a separate call, to be made once the outcome is set.
 */
#pragma once

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/tasks/Waiters.h"

#include <optional>
#include <type_traits>
#include <utility>

namespace eng {

struct Nothing { };
// Gives void work a value to store, so an optional can mark its success too.
template <class T> using ResultOf = std::conditional_t<std::is_void_v<T>, Nothing, T>;

/// What became of an asynchronous piece of work, and who waits for it.
template <class T> class Outcome {
public:
    bool isPending() const { return !m_result && !m_failure; }
    void succeed(ResultOf<T> result) { m_result.emplace(std::move(result)); }
    void fail(std::exception_ptr failure) { m_failure = std::move(failure); }
    void resumeWaiters() { m_waiters.resumeAll(); }
    void wait(Waiter& waiter, std::coroutine_handle<> coroutine) { m_waiters.add(waiter, coroutine); }

    ResultOf<T>& result()
    {
        // Marked before the rethrow, so a failure delivered here isn't reported again. Call this
        // only when no longer pending, as m_result may be empty.
        m_wasSeen = true;
        if (m_failure)
            std::rethrow_exception(m_failure);
        return *m_result;
    }
    void reportIfUnseen() const
    {
        if (m_failure && !m_wasSeen)
            reportFailure(m_failure);
    }

private:
    std::optional<ResultOf<T>> m_result;
    std::exception_ptr m_failure;
    bool m_wasSeen = false;
    Waiters m_waiters;
};

} // namespace eng
