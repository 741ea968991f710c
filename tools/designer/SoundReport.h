#pragma once

#include <string>

namespace Corvane {

/// Listens to players of three skills, and tells how loud everything is, and whether it fits their battles.
std::string DescribeSounds();

} // namespace Corvane
