#pragma once

#include "engine/data/DateTime.h"

#include <string>
#include <vector>

namespace Corvane {

/// Plays the campaign without its battles, on what is saved in the folder. Each step is a word
/// with its stage, and what was left: "win 1 70" (percent of the wall), "hard 1", "lose 2 40" (percent of the
/// waves), "open 1" (all chests that wait). "roll 1000 Stage Drops" only counts what that table gives.
/// Answers what each step brought and where the player stands then. Throws for a step that makes no sense.
std::string PlayCampaign(
    const std::string& saveFolder, const std::vector<std::string>& steps, eng::DateTime today);

} // namespace Corvane
