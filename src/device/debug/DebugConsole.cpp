#include "device/debug/DebugConsole.h"

#include "engine/assets/Asset.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Corvane {

namespace {

constexpr int OverEverything = 32766; // but the frames a second
constexpr size_t MostLines = 40, LongestLine = 110; // characters

eng::Label& AddLabel(eng::Object& parent, eng::Vec2 anchor, eng::Vec2 low, eng::Vec2 high)
{
    eng::Rectangle& place = eng::createElement("text", parent);
    place.setAnchors({0, 0}, anchor);
    place.setOffsets(low, high);
    eng::Label& label = place.object().add<eng::Label>();
    label.setAlignment(eng::HorizontalAlignment::Left, eng::VerticalAlignment::Bottom);
    label.setSize(24);
    return label;
}

eng::Task<> LoadFont(eng::Handle<eng::Label> log, eng::Handle<eng::Label> line)
{
    const eng::Asset<eng::Font> font = co_await eng::load<eng::Font>("fonts/Text", eng::life(*log));
    log->setFont(font.reference());
    line->setFont(font.reference());
}

} // namespace

DebugConsole& DebugConsole::Create(const std::vector<DebugCommand>& commands)
{
    eng::Object& view = eng::create("Debug console");
    eng::keep(view);
    view.add<eng::Canvas>().setOrder(OverEverything);
    auto& console = view.add<DebugConsole>();
    console.m_Commands = &commands;
    view.setActive(false);
    return console;
}

void DebugConsole::created()
{
    eng::Rectangle& ground = eng::createElement("ground", object());
    ground.stretch();
    ground.object().add<eng::Image>().setColour(eng::rgb(0x1A1030).withAlpha(0.85f));
    m_Log = &AddLabel(object(), {1, 1}, {20, 90}, {-20, -90});
    m_Line = &AddLabel(object(), {1, 0}, {20, 20}, {-20, 80});
    m_Line->setRawText("> ");
    eng::detach(LoadFont(m_Log, m_Line));
    m_ListenerBefore = eng::setLogListener({});
    eng::setLogListener([lines = m_Lines, before = m_ListenerBefore](auto level, const std::string& text) {
        lines->Add(text);
        if (before)
            before(level, text);
    });
}

void DebugConsole::destroyed()
{
    eng::setLogListener(std::move(m_ListenerBefore));
}

void DebugConsole::Lines::Add(const std::string& line)
{
    const std::lock_guard lock(m_Mutex);
    m_Lines.push_back(line.substr(0, LongestLine));
    if (m_Lines.size() > MostLines)
        m_Lines.pop_front();
    m_HasNews = true;
}

std::optional<std::string> DebugConsole::Lines::TakeNews()
{
    const std::lock_guard lock(m_Mutex);
    if (!std::exchange(m_HasNews, false))
        return std::nullopt;
    std::string text;
    for (const std::string& line : m_Lines)
        text += line + "\n";
    return text;
}

void DebugConsole::update()
{
    const eng::Input& input = eng::Input::current();
    m_Typed += input.typedText();
    if (input.wasKeyPressed(eng::Key::Backspace) && !m_Typed.empty())
        m_Typed.pop_back();
    if (input.wasKeyPressed(eng::Key::Enter))
        Run(std::exchange(m_Typed, {}));
    m_Line->setRawText("> " + m_Typed);
    if (const std::optional<std::string> text = m_Lines->TakeNews())
        m_Log->setRawText(*text);
}

/// Anew each time: features may have brought commands since.
eng::Task<> DebugConsole::ShowPages()
{
    const eng::CancelToken life = eng::life(*this);
    if (!m_Pages) {
        const auto pages = co_await eng::load<DebugScreen>("templates/debug/Commands", life);
        if (!m_Pages)
            m_Pages = &eng::copy(*pages, &object());
    }
    m_Pages->Show(*m_Commands, [this](const std::string& line) { Run(line); });
}

void DebugConsole::Run(const std::string& line)
{
    const size_t end = line.find(' ');
    const std::string name = line.substr(0, end);
    for (const DebugCommand& command : *m_Commands) {
        if (name == "help")
            m_Lines->Add(command.Name + ": " + command.Help);
        else if (name == command.Name)
            return eng::guard(
                this, [&] { command.Run(end == std::string::npos ? "" : line.substr(end + 1)); });
    }
    if (name != "help")
        m_Lines->Add("There is no command \"" + name + "\"; \"help\" lists them.");
}

} // namespace Corvane
