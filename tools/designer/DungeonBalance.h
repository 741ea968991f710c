#pragma once

#include <string>

namespace Corvane {

/// So many players of each skill spend a week's tickets in each dungeon, once they have won that many stages
/// of the campaign.
std::string DescribeDungeons(int stagesBefore, int players);

} // namespace Corvane
