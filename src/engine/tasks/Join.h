#pragma once

#include "engine/tasks/Promise.h"
#include "engine/tasks/Stopwatch.h"
#include "engine/tasks/Wait.h"

namespace eng {

/// Throws the first of the failures, the others as its causes; nothing for none.
void throwJoined(std::vector<std::exception_ptr> failures);

/// Waits for all to end, though one fails; then throws the first failure in the list's order, or answers the
/// results in that order.
template <class T> Task<std::vector<T>> all(std::vector<Task<T>> tasks)
{
    std::vector<T> results;
    std::vector<std::exception_ptr> failures;
    for (Task<T>& task : tasks) {
        try {
            results.push_back(co_await std::move(task));
        } catch (...) {
            failures.push_back(std::current_exception());
        }
    }
    throwJoined(std::move(failures));
    co_return results;
}
Task<> all(std::vector<Task<>> tasks);

/// The index of the first to end; the others run on.
template <class T> Task<size_t> any(std::vector<Task<T>> tasks)
{
    const Promise<size_t> first;
    for (size_t i = 0; i < tasks.size(); ++i) {
        detach([](Task<T> task, size_t index, Promise<size_t> tell) -> Task<> {
            try {
                co_await task;
            } catch (...) { // whoever holds the task hears of it there
            }
            tell.succeed(index);
        }(tasks[i], i, first));
    }
    co_return co_await first.task();
}

/// Ends this wait when the token is cancelled; the work goes on.
template <class T> Task<T> attach(Task<T> task, CancelToken token)
{
    struct Ender final : CancelListener {
        Promise<T> promise;
        void cancelled() override { promise.cancel(); }
    };
    token.throwIfCancelled();
    Ender ender;
    token.listen(ender);
    detach([](Task<T> work, Promise<T> tell) -> Task<> {
        try {
            if constexpr (std::is_void_v<T>) {
                co_await std::move(work);
                tell.succeed();
            } else {
                tell.succeed(co_await std::move(work));
            }
        } catch (...) {
            tell.fail(std::current_exception());
        }
    }(std::move(task), ender.promise));
    const Task<T> joined = ender.promise.task();
    co_return co_await joined;
}

/// A time-out error when the task takes longer; the work itself goes on.
template <class T> Task<T> within(double realSeconds, Task<T> task)
{
    Stopwatch waited;
    co_await until([&] { return !task.pending() || waited.seconds() >= realSeconds; });
    if (task.pending())
        throw Error(ErrorKind::TimeOut, "nothing came within " + std::to_string(realSeconds) + " s");
    co_return co_await std::move(task);
}

} // namespace eng
