#pragma once

#include <string>

namespace Corvane {

/// Plays the campaign, listens, and tells how loud everything is, and whether it fits a battle.
std::string DescribeSounds();

} // namespace Corvane
