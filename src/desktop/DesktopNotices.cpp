#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/data/Format.h"
#include "framework/RegisterService.h"
#include "platform/INotificationProvider.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Corvane {
namespace {

struct Command {
    std::vector<std::string> Words; // a program and its arguments; no shell reads them
    bool MayFail = false; // then nobody hears of it
};

bool Run(const Command& command)
{
    std::vector<char*> arguments;
    for (const std::string& argument : command.Words)
        arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (command.MayFail)
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    pid_t process = 0;
    int status = 0;
    const bool hasBegun
        = posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    return (hasBegun && waitpid(process, &status, 0) == process && status == 0) || command.MayFail;
}

/// Runs commands in their order, on a thread of its own; the last ones end before it does.
class CommandQueue {
public:
    ~CommandQueue()
    {
        if (!m_Thread.joinable())
            return;
        Add({});
        m_Thread.join();
    }
    void Add(Command command)
    {
        if (!m_Thread.joinable())
            m_Thread = std::thread([this] { Work(); });
        {
            const std::lock_guard lock(m_Mutex);
            m_Commands.push_back(std::move(command));
        }
        m_HasMore.notify_one();
    }

private:
    void Work()
    {
        for (bool hasFailed = false;;) {
            std::unique_lock lock(m_Mutex);
            m_HasMore.wait(lock, [this] { return !m_Commands.empty(); });
            Command command = std::move(m_Commands.front());
            m_Commands.pop_front();
            lock.unlock();
            if (command.Words.empty())
                return;
            command.MayFail |= hasFailed; // a dozen at each start: once is enough to tell
            if (Run(command))
                continue;
            hasFailed = true;
            eng::logInfo("the desktop takes no notices: " + command.Words.front() + " failed");
        }
    }

    std::mutex m_Mutex;
    std::condition_variable m_HasMore;
    std::deque<Command> m_Commands;
    std::thread m_Thread;
};

/// Linux desktops show notices at once only. The user's service manager keeps them until their time, also
/// when the game is closed.
class DesktopNotices final : public INotificationProvider {
    CommandQueue m_Commands;

    static bool IsShown() // else it's a test or a tool, and nobody waits for notices
    {
        return eng::Window::currentOrNone() && eng::Window::current().isShown();
    }
    static std::string UnitOf(const std::string& id) { return "bastionfall-notice-" + id; }

    eng::Task<bool> AskPermission() override { return eng::finished(true); }
    void RegisterChannel(const NoticeChannel&) override { }

    bool Post(int id, const DeviceNotice& notice) override
    {
        if (!IsShown()) {
            eng::logInfo("notice " + std::to_string(id) + ": " + notice.Title + ", " + notice.Text);
            return true;
        }
        Cancel(id);
        m_Commands.Add(
            {{"systemd-run", "--user", "--quiet", "--collect", "--unit=" + UnitOf(std::to_string(id)),
                "--on-calendar=" + eng::format("{0:yyyy-MM-dd HH:mm:ss}", notice.Time) + " UTC", "--",
                "notify-send", "--app-name=Bastionfall", "--", notice.Title, notice.Text}});
        return true;
    }
    void Cancel(int id) override { Stop(std::to_string(id)); }
    void CancelAll() override { Stop("*"); }
    void Stop(const std::string& id)
    {
        if (IsShown()) // mostly there is none to stop
            m_Commands.Add({.Words = {"systemctl", "--user", "--quiet", "stop", UnitOf(id) + ".timer"},
                .MayFail = true});
    }
};

const RegisterService<DesktopNotices> Registered("NotificationProvider");

} // namespace
} // namespace Corvane
