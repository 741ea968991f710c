#pragma once

#include "designer/TemporaryFolder.h"

#include <functional>
#include <optional>
#include <string>

#include <sys/types.h>

namespace harness {

/// A process of its own that lives, and tells how, until it is killed at any moment, as phones do.
class Victim {
public:
    using Tell = std::function<void(const std::string&)>;
    using Life = std::function<void(const Tell&)>; // without end

    explicit Victim(const Life& life);
    Victim(const Victim&) = delete;
    ~Victim();

    std::optional<std::string> next(); // what it tells; none once it is dead and all is told
    /// In seconds of its own processor time: it gets as far on a busy machine. Also hears what it tells until
    /// then, so that it never waits for its listener.
    void killAfter(double seconds, const Tell& hear);

private:
    double processorTime() const;

    const TemporaryFolder m_leftovers; // the dead don't clean up
    int m_input;
    pid_t m_process;
};

} // namespace harness
