#pragma once

#include <string>
#include <vector>

namespace eng {
class Engine;
}

namespace Corvane {

/// Plays the campaign without its battles, on what is saved in the engine's data folder. Each step is a word
/// with its stage, and what was left: "win 1 70" (percent of the wall), "hard 1", "lose 2 40" (percent of the
/// waves), "open 1" (all chests that wait). "roll 1000 Stage Drops" only counts what that table gives.
/// Answers what each step brought and where the player stands then. Throws for a step that makes no sense.
std::string PlayCampaign(eng::Engine& engine, const std::vector<std::string>& steps);

} // namespace Corvane
