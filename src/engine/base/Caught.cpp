/*
 * Sorts what a catch block has caught: cancellations go on up, other failures are handed back.
 */
#include "engine/base/Caught.h"

namespace eng {

std::exception_ptr caughtFailure()
{
    std::exception_ptr failure = std::current_exception();
    if (isCancelled(failure))
        std::rethrow_exception(failure);
    return failure;
}

// `failure` must not be null, as it is thrown again to learn its type.
std::optional<ErrorKind> kindOf(const std::exception_ptr& failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const Error& error) {
        return error.kind();
    } catch (...) {
        return {};
    }
}

} // namespace eng
