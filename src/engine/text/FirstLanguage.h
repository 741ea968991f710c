#pragma once

#include <string>
#include <vector>

namespace eng {

/// Until the player chooses a language, the game speaks the first of the system's that it knows.
void speakAsTheSystem(const std::vector<std::string>& systemLanguages);

} // namespace eng
