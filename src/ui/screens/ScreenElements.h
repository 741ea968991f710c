#pragma once

#include "engine/objects/Object.h"

#include <string_view>

namespace Corvane {

class GuiButton;
class ISceneryService;

// What is pointed at, hidden or pressed for the player has the name of its object: "Upgrade". "Offered
// card#2" is the second one of that name, "Archer/Picture" the picture that lies in the archer's card. Only
// what shows is found.

eng::Object* FindElement(eng::Object& tree, std::string_view path); // none: it doesn't show
eng::Object& GetElement(
    const ISceneryService& sceneries, std::string_view path); // of the top screen, or throws
/// The element, one in it, or the one that it lies on.
GuiButton& GetButton(const ISceneryService& sceneries, std::string_view path);
void Press(GuiButton& button); // as if the player had tapped it

} // namespace Corvane
