#include "harness/Victim.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <limits>
#include <stdexcept>

#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace harness {

namespace {

bool readAll(int input, void* data, size_t size)
{
    for (auto* to = static_cast<char*>(data); size > 0;) {
        const ssize_t count = read(input, to, size);
        if (count <= 0)
            return false;
        to += count;
        size -= static_cast<size_t>(count);
    }
    return true;
}

void writeAll(int output, const void* data, size_t size)
{
    for (const auto* from = static_cast<const char*>(data); size > 0;) {
        const ssize_t count = write(output, from, size);
        if (count <= 0)
            _exit(EXIT_FAILURE); // nobody listens any more
        from += count;
        size -= static_cast<size_t>(count);
    }
}

} // namespace

Victim::Victim(const Life& life)
{
    int ends[2];
    if (pipe(ends) != 0)
        throw std::runtime_error("no pipe");
    m_input = ends[0];
    m_process = fork();
    if (m_process < 0)
        throw std::runtime_error("no process");
    if (m_process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL); // it would live on when the tests are stopped
        setenv("TMPDIR", m_leftovers.Path().c_str(), 1);
        const int output = ends[1];
        try {
            life([output](const std::string& text) {
                const size_t size = text.size();
                writeAll(output, &size, sizeof size);
                writeAll(output, text.data(), size);
            });
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        _exit(EXIT_FAILURE);
    }
    close(ends[1]);
}

Victim::~Victim()
{
    kill(m_process, SIGKILL);
    waitpid(m_process, nullptr, 0);
    close(m_input);
}

std::optional<std::string> Victim::next()
{
    size_t size = 0;
    if (!readAll(m_input, &size, sizeof size))
        return {};
    std::string text(size, '\0');
    return readAll(m_input, text.data(), size) ? std::optional(text) : std::nullopt;
}

double Victim::processorTime() const
{
    clockid_t clock{};
    timespec used{};
    if (clock_getcpuclockid(m_process, &clock) != 0 || clock_gettime(clock, &used) != 0)
        return std::numeric_limits<double>::infinity(); // it is dead already
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
}

void Victim::killAfter(double seconds, const Tell& hear)
{
    const double end = processorTime() + seconds;
    for (double left = seconds; left > 0; left = end - processorTime()) {
        const timespec wait{0, static_cast<long>(std::min(left, 0.9) * 1e9)}; // it may rest meanwhile
        pollfd input{m_input, POLLIN, 0};
        if (ppoll(&input, 1, &wait, nullptr) == 0)
            continue;
        if (const auto text = next())
            hear(*text);
        else
            break;
    }
    kill(m_process, SIGKILL);
    while (const auto text = next())
        hear(*text);
}

} // namespace harness
