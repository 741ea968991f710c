#pragma once

#include "core/Locatable.h"

#include <string>

namespace Corvane {

/// A text of any kind for a screen that shows one, with the player's numbers in it. A term alone fits into
/// InfoScreenData, and follows the language.
struct OkDialogData final : Locatable {
    explicit OkDialogData(std::string text)
        : Text(std::move(text))
    {
    }
    std::string Text;
};

} // namespace Corvane
