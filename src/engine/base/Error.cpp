/*
 * Looks into exception pointers by throwing them again and catching by type; null is allowed.
 */
#include "engine/base/Error.h"

namespace eng {

std::string describe(const std::exception_ptr& failure)
{
    if (!failure)
        return "no failure";
    try {
        std::rethrow_exception(failure);
    } catch (const Error& error) {
        std::string text = error.what();
        // Causes are described recursively, one line for each: "A", "  because of: B".
        for (const std::exception_ptr& cause : error.causes())
            text += "\n  because of: " + describe(cause);
        return text;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown failure";
    }
}

bool isCancelled(const std::exception_ptr& failure)
{
    if (!failure)
        return false;
    try {
        std::rethrow_exception(failure);
    } catch (const Error& error) {
        // Only its own kind counts: a joint error with cancelled causes is still a failure.
        return error.kind() == ErrorKind::Cancelled;
    } catch (...) {
        return false;
    }
}

} // namespace eng
