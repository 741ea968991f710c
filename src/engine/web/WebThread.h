#pragma once

#include "engine/web/Web.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace eng {

/// One request on its way. The thread alone touches it until `isDone`.
struct Transfer {
    WebRequest request;
    WebAnswer answer{};
    std::atomic<bool> isDone = false;
    std::atomic<bool> isGivenUp = false; // nobody waits for it any more
};

/// Runs all transfers, side by side, on one thread.
class WebThread {
public:
    WebThread();
    ~WebThread(); // gives up what is under way

    void add(std::shared_ptr<Transfer> transfer);
    void wake(); // it looks for those that were given up

private:
    class Multi;
    void run(const std::stop_token& stop);

    std::mutex m_mutex;
    std::vector<std::shared_ptr<Transfer>> m_added;
    std::unique_ptr<Multi> m_multi;
    std::jthread m_thread;
};

} // namespace eng
