#pragma once

#include <string>

namespace Corvane {

/// How far players come at each place of the empire: those who let the crew aim, and those who aim badly or
/// well; soon after it opens to them, and when the campaign is done. So many players of each kind.
std::string DescribeEmpire(int players);

} // namespace Corvane
