#pragma once

#include "engine/base/Values.h"

#include <string>
#include <vector>

namespace Corvane {

/// What is wrong with the labels that the game shows right now, in the window as it is: smaller than 28 on
/// the 1080-wide canvas, cut, covered, larger than their place or what they stand on, across another, or with
/// marks like "[Burn]". Each fault is one line that names the label.
std::vector<std::string> FindLabelFaults();

} // namespace Corvane
