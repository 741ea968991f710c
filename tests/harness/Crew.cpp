#include "harness/Crew.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <memory>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace harness {

namespace {

// Not 0, or a job that leaves by exit(0) halfway would pass.
constexpr int Passed = 42;

struct CloseFile {
    void operator()(FILE* file) const { std::fclose(file); }
};
using Output = std::unique_ptr<FILE, CloseFile>;

struct Worker {
    const Job* job;
    Output output;
};

[[noreturn]] void work(const Job& job, FILE* output, unsigned seconds, pid_t crew)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL); // whoever stops the tests stops them all
    if (getppid() != crew)
        std::_Exit(EXIT_FAILURE); // it had ended before
    dup2(fileno(output), STDOUT_FILENO);
    dup2(fileno(output), STDERR_FILENO);
    // The processor's time: on a busy machine a job may take long, and isn't stuck. Some wait without any.
    const rlimit most{seconds, seconds + 10};
    setrlimit(RLIMIT_CPU, &most);
    alarm(10 * seconds);
    const bool passed = job.run();
    std::fflush(nullptr);
    std::exit(passed ? Passed : EXIT_FAILURE); // here the sanitizer looks for leaks
}

std::string textOf(FILE* output)
{
    std::string text;
    char block[4096];
    std::rewind(output);
    while (const size_t count = std::fread(block, 1, sizeof block, output))
        text.append(block, count);
    return text;
}

std::string ending(int status, unsigned seconds)
{
    if (WIFEXITED(status))
        return WEXITSTATUS(status) == EXIT_SUCCESS ? "ERROR: left the program halfway\n" : "";
    if (WTERMSIG(status) == SIGALRM || WTERMSIG(status) == SIGXCPU)
        return "ERROR: not done after " + std::to_string(seconds) + " s\n";
    return std::string("ERROR: crashed: ") + strsignal(WTERMSIG(status)) + "\n";
}

} // namespace

Tally runSideBySide(const std::vector<Job>& jobs, unsigned secondsPerJob)
{
    const size_t most = std::max(1u, std::thread::hardware_concurrency());
    // Mesa's software renderer would take all cores for each job.
    const size_t drawingThreads = std::max<size_t>(1, most / std::max<size_t>(1, jobs.size()));
    setenv("LP_NUM_THREADS", std::to_string(drawingThreads).c_str(), 0);
    std::map<pid_t, Worker> workers;
    const pid_t crew = getpid();
    Tally tally;
    for (auto next = jobs.begin(); next != jobs.end() || !workers.empty();) {
        if (next != jobs.end() && workers.size() < most) {
            Output output(std::tmpfile());
            std::fflush(nullptr);
            const pid_t id = output ? fork() : -1;
            if (id < 0)
                throw std::runtime_error("can't start a process for " + next->name);
            if (id == 0)
                work(*next, output.get(), secondsPerJob, crew);
            workers.emplace(id, Worker{&*next, std::move(output)});
            ++next;
            continue;
        }
        int status = 0;
        const auto ended = workers.find(waitpid(-1, &status, 0));
        if (ended == workers.end())
            continue;
        const bool passed = WIFEXITED(status) && WEXITSTATUS(status) == Passed;
        ++(passed ? tally.passed : tally.failed);
        if (!passed) {
            const Worker& worker = ended->second;
            std::printf("[  FAILED  ] %s\n%s%s\n", worker.job->name.c_str(),
                textOf(worker.output.get()).c_str(), ending(status, secondsPerJob).c_str());
        }
        workers.erase(ended);
    }
    return tally;
}

} // namespace harness
