#pragma once

#include "engine/data/DateTime.h"

#include <string>
#include <vector>

namespace Corvane {

/// Plays the campaign on what is saved in the folder. "live 12" does it as others do, with all battles, until
/// twelve stages are won: the player then has what they have there. The other steps need no battle. Each is a
/// word with its stage, and what was left: "win 1 70" (percent of the wall), "hard 1", "lose 2 40" (percent
/// of the waves), "open 1" (all chests that wait). "roll 1000 Stage Drops" only counts what that table gives.
/// Answers what each step brought and where the player stands then. Throws for a step that makes no sense,
/// and while somebody plays in that folder.
std::string PlayCampaign(
    const std::string& saveFolder, const std::vector<std::string>& steps, eng::DateTime today);

} // namespace Corvane
