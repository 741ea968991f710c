#pragma once

#include "device/IDebugService.h"
#include "engine/base/Log.h"
#include "engine/objects/Component.h"

#include <deque>
#include <mutex>
#include <vector>

namespace eng {
class Label;
}

namespace Corvane {

/// The end of the log, and a line for commands, over everything else. Enter runs the command; "help" lists
/// them.
class DebugConsole final : public eng::Component {
    DESCRIBED(DebugConsole, eng::Component)
public:
    static DebugConsole& Create(const std::vector<DebugCommand>& commands); // hidden; the commands outlive it

private:
    void created() override;
    void update() override;
    void destroyed() override;
    void Run(const std::string& line);
    void Write(const std::string& line); // from any thread

    const std::vector<DebugCommand>* m_Commands = nullptr;
    eng::Handle<eng::Label> m_Log, m_Line;
    eng::LogListener m_ListenerBefore;
    std::mutex m_Mutex; // of the lines
    std::deque<std::string> m_Lines;
    bool m_HasNewLines = false;
    std::string m_Typed;
};

} // namespace Corvane
