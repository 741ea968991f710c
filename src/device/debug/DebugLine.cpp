#include "device/debug/DebugLine.h"

#include "engine/assets/Asset.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Canvas.h"

namespace Corvane {

namespace {

constexpr int OverEverything = 32767;
constexpr float Height = 60;

eng::Task<> LoadFont(eng::Handle<eng::Label> label)
{
    const eng::Asset<eng::Font> font = co_await eng::load<eng::Font>("fonts/Text", eng::life(*label));
    label->setFont(font.reference());
}

} // namespace

eng::Label& CreateDebugLine(const char* name, int row)
{
    eng::Object& view = eng::create(name);
    eng::keep(view);
    eng::Canvas& canvas = view.add<eng::Canvas>();
    canvas.setOrder(OverEverything);
    canvas.setTakesPointers(false);
    eng::Rectangle& text = eng::createElement("text", view);
    text.setAnchors({0, 1}, {1, 1});
    const float top = -20 - Height * static_cast<float>(row);
    text.setOffsets({20, top - Height}, {0, top});
    eng::Label& label = text.object().add<eng::Label>();
    label.setAlignment(eng::HorizontalAlignment::Left, eng::VerticalAlignment::Middle);
    label.setInk(eng::rgb(0x2A1A3E), 0.1f);
    eng::detach(LoadFont(&label));
    return label;
}

} // namespace Corvane
