#pragma once

#include "engine/tasks/Promise.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace eng {

[[noreturn]] void throwFileError(const std::string& action, const std::string& path, int error);

/// Writes beside the file, brings that to the disk, and only then puts it in the file's place.
void replaceFile(const std::string& path, std::string_view data);

/// Replaces files on a thread of its own, one after the other. Its functions are for the main thread.
class FileWriter {
public:
    ~FileWriter();

    Task<> add(std::string path, std::string data);
    void finish(); // returns once all is written
    void deliver(); // ends the tasks of what was written
    void cancelWaits(); // the writing itself goes on

private:
    struct Job {
        std::string path, data;
    };
    void run(std::stop_token stop);

    std::deque<std::optional<Promise<>>> m_promises; // one for each job that wasn't delivered, in order
    std::mutex m_mutex;
    std::condition_variable_any m_changed;
    std::deque<Job> m_jobs; // the first one is being written
    std::vector<std::exception_ptr> m_results; // none: it went well
    std::jthread m_thread;
};

} // namespace eng
