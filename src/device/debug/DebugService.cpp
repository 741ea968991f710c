#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "device/debug/DebugConsole.h"
#include "device/debug/DebugLine.h"
#include "engine/data/Format.h"
#include "engine/input/Input.h"
#include "engine/tasks/Time.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

/// The last frames' speed, in the upper left corner.
class FpsView final : public eng::Component {
    DESCRIBED(FpsView, eng::Component)
    static constexpr size_t Frames = 250;
    static constexpr double ReadableTime = 0.5; // seconds that a text stays

    std::vector<float> m_FpsHistory; // seconds a frame
    size_t m_CurrentFpsIndex = 0;
    double m_UpdateTime = 0;

    void update() override
    {
        m_FpsHistory.resize(std::min(Frames, std::max(m_FpsHistory.size(), m_CurrentFpsIndex + 1)));
        m_FpsHistory[m_CurrentFpsIndex++ % Frames] = std::max(eng::realFrameTime(), 0.0001f);
        if (eng::sinceStart() - m_UpdateTime <= ReadableTime)
            return;
        m_UpdateTime = eng::sinceStart();
        float sum = 0;
        for (const float time : m_FpsHistory)
            sum += time;
        const auto [shortest, longest] = std::minmax_element(m_FpsHistory.begin(), m_FpsHistory.end());
        get<eng::Label>()->setText(eng::format("FPS: {0:0.00} Min: {1:0.00} max: {2:0.00}",
            static_cast<float>(m_FpsHistory.size()) / sum, 1 / *longest, 1 / *shortest));
    }
};

/// Opens and closes the console, also while the game starts, or fails to.
class DebugKey final : public eng::Component {
    DESCRIBED(DebugKey, eng::Component)
    void update() override
    {
        if (!eng::Input::current().wasKeyPressed(eng::Key::F1))
            return;
        const bool isOpen = Console && Console->object().isActive();
        isOpen ? Service->CloseScreen() : Service->ShowScreen();
    }

public:
    IDebugService* Service = nullptr; // both set by who adds it
    eng::Handle<DebugConsole> Console;
};

class DebugService final : public IDebugService, public IInitializeWithContext {
    eng::Handle<eng::Object> m_Key;
    eng::Handle<eng::Object> m_View;
    std::vector<DebugCommand> m_Commands;
    eng::Handle<DebugConsole> m_Console;

    void Initialize(IContext&) override
    {
        if (!IsForDevelopers)
            return;
        m_Console = &DebugConsole::Create(m_Commands); // hidden, but it hears the log from now on
        eng::Object& key = eng::create("Debug key");
        eng::keep(key);
        auto& opener = key.add<DebugKey>();
        opener.Service = this;
        opener.Console = m_Console;
        m_Key = &key;
    }
    void DeInitialize() override
    {
        if (m_Key)
            eng::destroy(m_Key);
        if (m_Console)
            eng::destroy(&m_Console->object());
    }
    void AddCommand(DebugCommand command) override
    {
        std::erase_if(m_Commands, [&](const DebugCommand& other) { return other.Name == command.Name; });
        m_Commands.push_back(std::move(command));
    }
    void ShowScreen() override
    {
        if (!m_Console)
            m_Console = &DebugConsole::Create(m_Commands);
        m_Console->object().setActive(true);
    }
    void CloseScreen() override
    {
        if (m_Console)
            m_Console->object().setActive(false);
    }
    void ToggleFPSView() override
    {
        if (m_View) {
            m_View->setActive(!m_View->isOn());
            return;
        }
        m_View = &CreateDebugLine("FPSDebugView", 0).object();
        m_View->add<FpsView>();
    }
};

const RegisterService<DebugService> Registered;

} // namespace

} // namespace Corvane
