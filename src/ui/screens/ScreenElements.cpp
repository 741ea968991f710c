/*
 * Resolves the names of objects on the open screen and plays taps on them. GetButton builds on
 * GetElement, which searches the top screen with FindElement. FindElement takes one part of the
 * path at a time and leaves the walk through the tree to Find.
 */
#include "ui/screens/ScreenElements.h"

#include "engine/base/Log.h"
#include "engine/ui/PointerHandlers.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"

#include <charconv>

namespace Corvane {

namespace {

/// Depth first; each one that is found takes one off `which`.
eng::Object* Find(eng::Object& tree, std::string_view name, int& which)
{
    // An object that is off ends its branch, children included. The whole walk shares `which`, and
    // only a matching name lowers it: for "#2" it goes from 2 to 1 at the first match and to 0 at
    // the second, which is the answer.
    if (!tree.isOn() || (tree.name() == name && --which == 0))
        return tree.isOn() ? &tree : nullptr;
    for (eng::Object* child : tree.children())
        if (eng::Object* found = Find(*child, name, which))
            return found;
    return nullptr;
}

eng::Error Missing(std::string_view what)
{
    return eng::Error(eng::ErrorKind::InvalidState, "the open screen shows no " + std::string(what));
}

} // namespace

eng::Object* FindElement(eng::Object& tree, std::string_view path)
{
    const size_t end = path.find('/');
    std::string_view name = path.substr(0, end);
    int which = 1;
    // If no number follows the sign, from_chars leaves `which` at 1, the first match.
    if (const size_t sign = name.find('#'); sign != std::string_view::npos) {
        std::from_chars(name.data() + sign + 1, name.data() + name.size(), which);
        name = name.substr(0, sign);
    }
    eng::Object* found = tree.isActive() ? Find(tree, name, which) : nullptr;
    // The search for the rest of the path begins with the found element itself, so "A/A" ends at
    // the same A.
    return found && end != std::string_view::npos ? FindElement(*found, path.substr(end + 1)) : found;
}

eng::Object& GetElement(const ISceneryService& sceneries, std::string_view path)
{
    const ScreenView* screen = sceneries.GetTopScreen();
    if (eng::Object* element = screen ? FindElement(screen->object(), path) : nullptr)
        return *element;
    throw Missing(path);
}

GuiButton& GetButton(const ISceneryService& sceneries, std::string_view path)
{
    const eng::Object& element = GetElement(sceneries, path);
    // A button inside the element goes before one that it lies on.
    for (GuiButton* button : {element.below<GuiButton>(), element.above<GuiButton>()})
        if (button)
            return *button;
    throw Missing("button in " + std::string(path));
}

void Press(GuiButton& button)
{
    eng::Object& object = button.object();
    eng::PointerData tap;
    tap.id = GuiButton::NoFinger;
    tap.isClickPossible = true;
    tap.under = &object;
    eng::send(object, &eng::PointerEnterHandler::pointerEntered, tap);
    eng::send(object, &eng::PointerDownHandler::pointerDown, tap);
    eng::send(object, &eng::PointerUpHandler::pointerUp, tap);
}

} // namespace Corvane
