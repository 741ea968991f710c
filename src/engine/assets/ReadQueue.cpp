/*
 * Carries file reads to worker threads and their results back. A coroutine that awaits a job puts
 * it into m_waiting, a worker runs it and moves it to m_done, and resumeOne lets the coroutine go
 * on in the caller's thread. The lists hold plain pointers: the job belongs to the waiting
 * coroutine and may be gone once that is resumed. The mutex isn't held while a file is read or a
 * coroutine goes on, since that one may add the next job.
 */
#include "engine/assets/ReadQueue.h"

#include "engine/tasks/Cancel.h"

namespace eng {

void ReadJob::await_suspend(std::coroutine_handle<> coroutine)
{
    m_coroutine = coroutine;
    m_queue.add(*this);
}

std::shared_ptr<void> ReadJob::await_resume()
{
    if (m_failure)
        std::rethrow_exception(m_failure);
    return std::move(m_asset);
}

void ReadJob::run()
{
    try {
        m_asset = m_kind.read(m_file);
        if (!m_asset)
            throw Error(ErrorKind::InvalidData, m_file.path() + " holds nothing");
    } catch (...) {
        m_failure = std::current_exception();
    }
}

void ReadJob::cancel()
{
    m_asset.reset();
    m_failure = std::make_exception_ptr(Error(ErrorKind::Cancelled, "the program ends"));
    m_coroutine.resume();
}

ReadQueue::~ReadQueue()
{
    stop();
}

void ReadQueue::add(ReadJob& job)
{
    std::unique_lock lock(m_mutex);
    if (m_stopped) {
        lock.unlock();
        return job.cancel();
    }
    m_waiting.push_back(&job);
    // A new thread only when more files wait than threads are idle: with 2 waiting and 1 idle, one
    // is made, up to the limit.
    if (m_waiting.size() > m_idle && m_threads.size() < m_mostThreads)
        m_threads.emplace_back([this] { work(); });
    m_changed.notify_one();
}

ReadJob* ReadQueue::takeWaiting()
{
    if (m_waiting.empty())
        return nullptr;
    ReadJob* job = m_waiting.front();
    m_waiting.pop_front();
    return job;
}

void ReadQueue::work()
{
    std::unique_lock lock(m_mutex);
    while (!m_stopped) {
        ReadJob* job = takeWaiting();
        if (!job) {
            ++m_idle;
            // It may wake for no reason; the loop then looks at m_stopped and the list again.
            m_changed.wait(lock);
            --m_idle;
            continue;
        }
        lock.unlock();
        job->run();
        lock.lock();
        m_done.push_back(job);
    }
}

bool ReadQueue::resumeOne()
{
    std::unique_lock lock(m_mutex);
    ReadJob* job = nullptr;
    if (m_mostThreads == 0) {
        job = takeWaiting();
    } else if (!m_done.empty()) {
        job = m_done.front();
        m_done.pop_front();
    }
    lock.unlock();
    if (!job)
        return false;
    if (m_mostThreads == 0)
        job->run();
    job->m_coroutine.resume();
    return true;
}

void ReadQueue::stop()
{
    {
        const std::lock_guard lock(m_mutex);
        m_stopped = true;
        m_changed.notify_all();
    }
    for (std::thread& thread : m_threads)
        thread.join();
    m_threads.clear();
    // The threads have ended, so what is left lies in the two lists. Files already read are
    // cancelled too, and their assets dropped.
    while (true) {
        m_done.insert(m_done.end(), m_waiting.begin(), m_waiting.end());
        m_waiting.clear();
        if (m_done.empty())
            return;
        ReadJob* job = m_done.front();
        m_done.pop_front();
        job->cancel();
    }
}

} // namespace eng
