#pragma once

#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"

namespace eng {

/// Copies of a template or a living object, in order, for pools that fill up before a battle. In real time
/// they take 2 ms of each frame; under a test's clock all are there at once. A parent that dies meanwhile
/// counts as none. The source must live until the end: hold its `Asset`.
Task<std::vector<Handle<Object>>> copyMany(
    Handle<Object> source, int count, Handle<Object> parent = {}, CopyStart start = CopyStart::AsSource);

} // namespace eng
