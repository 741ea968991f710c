#pragma once

#include <functional>
#include <string>
#include <vector>

namespace harness {

/// Something that passes or fails, alone in a process.
struct Job {
    std::string name;
    std::function<bool()> run;
};

struct Tally {
    int passed = 0;
    int failed = 0;
};

/// Runs the jobs side by side, each in a process of its own: none sees what another left behind, and a crash,
/// a leak or an endless loop fails that job alone. Only failed jobs show what they printed.
Tally runSideBySide(const std::vector<Job>& jobs, unsigned secondsPerJob);

} // namespace harness
