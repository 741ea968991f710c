#pragma once

#include "engine/base/Error.h"

#include <optional>

// For handlers around calls of others' software, which may throw anything.
namespace eng {

/// What is being handled. Cancellations are thrown on: they are no failures.
std::exception_ptr caughtFailure();

std::optional<ErrorKind> kindOf(const std::exception_ptr& failure); // none: it isn't the engine's

} // namespace eng
