#pragma once

#include "designer/Career.h"

#include <span>
#include <string>

namespace Corvane {

/// Careers with the seeds 1, 2, 3 ..., on all cores.
std::vector<CareerBattle> PlayCareers(const CareerRules& rules, int players);

/// The campaign up to that stage, by as many players for each means as favour it. They live as others do.
std::vector<CareerBattle> PlayForEachMeans(Hand hand, int lastStage, int players);

/// A table with a row for each stage, and below it one for each level that its players had, if they differ.
/// `stageNames` in the order of the campaign.
std::string DescribeBalance(std::span<const CareerBattle> battles, std::span<const std::string> stageNames);

/// What each means does for players who favour it, or none: the damage by its source, and the battles that
/// they need for the campaign.
std::string DescribeMeans(std::span<const CareerBattle> battles);

/// How the first battles with each new weapon went, beside the same ones with the first weapon.
std::string DescribeNewWeapons(
    std::span<const CareerBattle> battles, std::span<const std::string> weaponNames);

} // namespace Corvane
