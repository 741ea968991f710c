/*
 * Waits for whole lists of tasks and merges their failures into one exception.
 */
#include "engine/tasks/Join.h"

#include "engine/tasks/Gather.h"

namespace eng {

void throwJoined(std::vector<std::exception_ptr> failures)
{
    if (failures.empty())
        return;
    const std::exception_ptr first = failures.front();
    failures.erase(failures.begin());
    // A lone failure keeps its own type. With A, B and C, an Error like A is thrown with B and C
    // as causes.
    if (failures.empty())
        std::rethrow_exception(first);
    try {
        std::rethrow_exception(first);
    } catch (const Error& error) {
        throw Error(error.kind(), error.what(), std::move(failures));
    } catch (const std::exception& error) {
        throw Error(ErrorKind::InvalidState, error.what(), std::move(failures));
    }
}

Task<> all(std::vector<Task<>> tasks)
{
    co_await allIn(tasks);
}

Task<> allIn(std::vector<Task<>>& tasks)
{
    std::vector<std::exception_ptr> failures;
    for (Task<>& task : tasks) {
        try {
            // Tasks are awaited in list order; catching here lets the later ones still be awaited
            // after a failure.
            co_await std::move(task);
        } catch (...) {
            failures.push_back(std::current_exception());
        }
    }
    throwJoined(std::move(failures));
}

} // namespace eng
