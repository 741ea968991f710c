#pragma once

#include "device/IDebugService.h"
#include "device/debug/DebugScreen.h"
#include "engine/base/Log.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

namespace eng {
class Label;
}

namespace Corvane {

/// The end of the log, and a line for commands, over everything else. Enter runs the command; "help" lists
/// them, and so do buttons. It has listened to the log since it was created.
class DebugConsole final : public eng::Component {
    DESCRIBED(DebugConsole, eng::Component)
public:
    static DebugConsole& Create(const std::vector<DebugCommand>& commands); // hidden; the commands outlive it

private:
    void created() override;
    void enabled() override { eng::detach(ShowPages()); }
    void update() override;
    void destroyed() override;
    void Run(const std::string& line);
    eng::Task<> ShowPages();

    /// What the console shows. The log's listener has it too: a thread may still log as the console goes.
    struct Lines {
        void Add(const std::string& line); // from any thread
        std::optional<std::string> TakeNews(); // all of them, if there are new ones

    private:
        std::mutex m_Mutex;
        std::deque<std::string> m_Lines;
        bool m_HasNews = false;
    };

    const std::vector<DebugCommand>* m_Commands = nullptr;
    eng::Handle<eng::Label> m_Log, m_Line;
    eng::Handle<DebugScreen> m_Pages;
    eng::LogListener m_ListenerBefore;
    const std::shared_ptr<Lines> m_Lines = std::make_shared<Lines>();
    std::string m_Typed;
};

} // namespace Corvane
