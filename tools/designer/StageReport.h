#pragma once

#include <string>

namespace Corvane {

class CastleSetting;

/// What a player meets in one stage: its waves, how strong its enemies are, and when cards are chosen.
/// `number` counts from 1.
std::string DescribeStage(const CastleSetting& castle, int number);

} // namespace Corvane
