/*
 * Forks a process for each core, lets them draw job numbers from a counter in shared memory, and
 * collects what they write in two temporary files. The files and the counter must exist before the
 * fork, so that all processes have the same ones. The parent does no jobs: it waits for every
 * worker, prints the errors and only then reads the results.
 */
#include "designer/Workers.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <map>
#include <memory>
#include <new>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace Corvane {

namespace {

struct CloseFile {
    void operator()(FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<FILE, CloseFile>;

/// What the processes that play have in common.
struct Shared {
    File Results{std::tmpfile()}, Errors{std::tmpfile()};
    // Ordinary memory would become a separate copy in each process, and every worker would do all
    // the jobs.
    std::atomic<int>& LastJob = *new (mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE,
        MAP_SHARED | MAP_ANONYMOUS, -1, 0)) std::atomic<int>(0);

    ~Shared() { munmap(&LastJob, sizeof LastJob); }
};

/// In one piece, behind what others have written.
void Append(const File& file, const void* data, size_t size)
{
    // Goes past stdio's buffers. Forked processes share the file's offset, so each write moves it
    // on for the others.
    if (write(fileno(file.get()), data, size) != static_cast<ssize_t>(size))
        throw eng::Error(eng::ErrorKind::InputOutput, "the results of a job can't be written");
}

// Leaves by _Exit, so that a worker neither returns into the parent's code nor runs its
// destructors.
[[noreturn]] void Work(int jobs, const JobWork& work, const Shared& shared)
{
    if (!std::freopen("/dev/null", "w", stderr))
        std::_Exit(EXIT_FAILURE);
    eng::setLogListener([&shared](eng::LogLevel level, const std::string& text) {
        if (level >= eng::LogLevel::Error)
            Append(shared.Errors, (text + '\n').data(), text.size() + 1);
    });
    try {
        // Two workers never draw the same number. With 2 jobs and 4 workers the counter ends at 6:
        // each worker stops at its first number above 2.
        for (int job; (job = ++shared.LastJob) <= jobs;) {
            const std::string result = work(job);
            Append(shared.Results, result.data(), result.size());
        }
    } catch (const std::exception& error) {
        eng::logError(error.what());
        std::_Exit(EXIT_FAILURE);
    }
    std::_Exit(EXIT_SUCCESS);
}

void PrintErrors(FILE* errors)
{
    std::rewind(errors);
    std::map<std::string, int> counts;
    std::string line;
    for (int sign; (sign = std::fgetc(errors)) != EOF;) {
        if (sign != '\n')
            line += static_cast<char>(sign);
        else
            ++counts[std::exchange(line, "")];
    }
    for (const auto& [text, count] : counts)
        std::fprintf(stderr, "%d x %s\n", count, text.c_str());
}

} // namespace

std::string WorkOnAllCores(int jobs, const JobWork& work)
{
    const Shared shared;
    std::fflush(nullptr);
    std::vector<pid_t> workers;
    for (unsigned core = 0; core < std::max(1u, std::thread::hardware_concurrency()); ++core)
        if (const pid_t worker = fork(); worker != 0)
            workers.push_back(worker);
        else
            Work(jobs, work, shared);
    bool isFine = true;
    for (const pid_t worker : workers) {
        int status = 0;
        // waitpid stands first, so that the remaining workers are still waited for after one has
        // failed.
        isFine = waitpid(worker, &status, 0) == worker && status == 0 && isFine;
    }
    PrintErrors(shared.Errors.get());
    if (!isFine)
        throw eng::Error(eng::ErrorKind::InvalidState, "a job broke down");

    std::rewind(shared.Results.get());
    std::string results;
    char block[4096];
    while (const size_t count = std::fread(block, 1, sizeof block, shared.Results.get()))
        results.append(block, count);
    return results;
}

} // namespace Corvane
