#pragma once

#include <string>

namespace Corvane {

/// Plays each minigame for so many rounds, and tells what a ticket is worth.
std::string DescribeGames(int rounds);

} // namespace Corvane
