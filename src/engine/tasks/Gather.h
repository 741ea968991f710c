#pragma once

#include "engine/tasks/Task.h"

#include <vector>

namespace eng {

/// As `all`, for a list that its owner goes on using. It must outlive the wait.
Task<> allIn(std::vector<Task<>>& tasks);

} // namespace eng
