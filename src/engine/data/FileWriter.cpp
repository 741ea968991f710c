/*
 * Replaces files so that their place holds either the old or the new content, and can do so on a
 * background thread. `add` queues a job together with a promise, `run` writes the jobs in order
 * and stores one result for each, and `deliver` matches results with promises by their order. The
 * mutex guards the jobs and results, which both threads use; the promises are touched by the main
 * thread alone and need no lock.
 */
#include "engine/data/FileWriter.h"

#include "engine/base/Error.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace eng {

namespace {

class OpenFile {
public:
    OpenFile(const std::string& path, int flags)
        : m_path(path)
        , m_file(open(path.c_str(), flags | O_CLOEXEC, 0666))
    {
        // Throwing here skips the destructor, so no invalid descriptor gets closed.
        if (m_file < 0)
            throwFileError("open", path, errno);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
    ~OpenFile() { close(m_file); }

    void write(std::string_view data)
    {
        // One call may take just a part of the data, so the loop goes on with the rest. An
        // interrupted call gives -1, which counts as 0 bytes and is tried again.
        while (!data.empty()) {
            const ssize_t count = ::write(m_file, data.data(), data.size());
            if (count < 0 && errno != EINTR)
                throwFileError("write", m_path, errno);
            data.remove_prefix(static_cast<size_t>(std::max<ssize_t>(count, 0)));
        }
    }
    void flush()
    {
        if (fsync(m_file) != 0 && errno != EINVAL) // the folders of some file systems know no such thing
            throwFileError("write", m_path, errno);
    }

private:
    // A reference, so the path must outlive this object.
    const std::string& m_path;
    int m_file;
};

} // namespace

void throwFileError(const std::string& action, const std::string& path, int error)
{
    throw Error(ErrorKind::InputOutput, "can't " + action + " " + path + ": " + std::strerror(error));
}

void replaceFile(const std::string& path, std::string_view data)
{
    // In the same folder, because a rename can't cross file systems.
    const std::string beside = path + ".new";
    try {
        OpenFile file(beside, O_WRONLY | O_CREAT | O_TRUNC);
        file.write(data);
        // Before the renaming, or a power cut could leave the new name on content that never
        // reached the disk.
        file.flush();
        if (rename(beside.c_str(), path.c_str()) != 0)
            throwFileError("replace", path, errno);
    } catch (...) {
        unlink(beside.c_str()); // half of it would keep a full disk full
        throw;
    }
    // Or a power cut undoes the renaming.
    OpenFile(path.substr(0, path.rfind('/')), O_RDONLY | O_DIRECTORY).flush();
}

FileWriter::~FileWriter()
{
    // After this the thread has no job left and no longer touches `m_results`, so the loop below
    // needs no lock.
    finish();
    // Their waiters are cancelled now, so nobody else hears of a failure.
    for (const std::exception_ptr& failure : m_results)
        if (failure)
            reportFailure(failure);
}

Task<> FileWriter::add(std::string path, std::string data)
{
    const Promise<> promise;
    m_promises.emplace_back(promise);
    {
        const std::lock_guard lock(m_mutex);
        m_jobs.push_back({std::move(path), std::move(data)});
    }
    m_changed.notify_all();
    if (!m_thread.joinable())
        m_thread = std::jthread([this](std::stop_token stop) { run(std::move(stop)); });
    return promise.task();
}

// A job stays in the queue until its result is stored, so an empty queue means that all is
// written.
void FileWriter::finish()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_jobs.empty(); });
}

void FileWriter::deliver()
{
    std::vector<std::exception_ptr> results;
    {
        const std::lock_guard lock(m_mutex);
        // Taken out at once, so that the lock is free while promises end; a waiter that goes on
        // may call `add`, which needs it.
        results.swap(m_results);
    }
    for (const std::exception_ptr& failure : results) {
        const std::optional<Promise<>> promise = std::move(m_promises.front());
        m_promises.pop_front();
        if (!failure && promise)
            promise->succeed();
        else if (promise)
            promise->fail(failure);
        else if (failure)
            reportFailure(failure);
    }
}

void FileWriter::cancelWaits()
{
    // The slots are emptied, not removed: `deliver` still finds one entry for each result.
    for (size_t i = 0; i < m_promises.size(); ++i) // a waiter may add one while it ends
        std::exchange(m_promises[i], std::nullopt);
}

void FileWriter::run(std::stop_token stop)
{
    std::unique_lock lock(m_mutex);
    // After a stop request the wait returns whether jobs are left, so the queue is written to its
    // end before the thread leaves.
    while (m_changed.wait(lock, stop, [this] { return !m_jobs.empty(); })) {
        const Job& job = m_jobs.front(); // others only add behind it
        // The main thread can add jobs during the slow writing; adding at the end of a deque
        // leaves references valid.
        lock.unlock();
        std::exception_ptr failure;
        try {
            replaceFile(job.path, job.data);
        } catch (...) {
            failure = std::current_exception();
        }
        lock.lock();
        // The job goes and its result comes under the same lock, so `finish` can't return between
        // the two.
        m_jobs.pop_front();
        m_results.push_back(std::move(failure));
        m_changed.notify_all();
    }
}

} // namespace eng
