#pragma once

#include "engine/assets/AssetLoader.h"

#include <condition_variable>
#include <coroutine>
#include <deque>
#include <mutex>
#include <thread>

namespace eng {

class ReadQueue;

/// Reads one file for the coroutine that awaits it.
class ReadJob {
public:
    ReadJob(ReadQueue& queue, const AssetKind& kind, AssetFile& file)
        : m_queue(queue)
        , m_kind(kind)
        , m_file(file)
    {
    }
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> coroutine);
    std::shared_ptr<void> await_resume();

private:
    friend class ReadQueue;
    void run();
    void cancel();

    ReadQueue& m_queue;
    const AssetKind& m_kind;
    AssetFile& m_file;
    std::coroutine_handle<> m_coroutine;
    std::shared_ptr<void> m_asset;
    std::exception_ptr m_failure;
};

/// Files that wait to be read, and those that were. With no threads they are read when the main thread asks.
class ReadQueue {
public:
    explicit ReadQueue(size_t threads)
        : m_mostThreads(threads)
    {
    }
    ~ReadQueue();

    void add(ReadJob& job);
    /// Lets the coroutine of a file that was read go on; false when there is none.
    bool resumeOne();
    /// Ends all threads; whoever waits for a file is cancelled, also those who come later.
    void stop();

private:
    void work();
    ReadJob* takeWaiting();

    size_t m_mostThreads;
    std::vector<std::thread> m_threads; // made when they are needed
    size_t m_idle = 0; // of them
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<ReadJob*> m_waiting, m_done;
    bool m_stopped = false;
};

} // namespace eng
