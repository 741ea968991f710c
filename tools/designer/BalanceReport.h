#pragma once

#include "designer/Career.h"

#include <span>
#include <string>

namespace Corvane {

/// Careers with the seeds 1, 2, 3 ..., on all cores.
std::vector<CareerBattle> PlayCareers(const CareerRules& rules, int players);

/// A table with a row for each stage, and below it one for each level that its players had, if they differ.
/// `stageNames` in the order of the campaign.
std::string DescribeBalance(std::span<const CareerBattle> battles, std::span<const std::string> stageNames);

/// How the first battles with each new weapon went, beside the same ones with the first weapon.
std::string DescribeNewWeapons(
    std::span<const CareerBattle> battles, std::span<const std::string> weaponNames);

} // namespace Corvane
