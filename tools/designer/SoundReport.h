#pragma once

#include <string>

namespace Corvane {

/// Plays the campaign once, listens, and tells how loud everything is beside a battle. A ! marks what is too
/// loud or too quiet.
std::string DescribeSounds();

} // namespace Corvane
