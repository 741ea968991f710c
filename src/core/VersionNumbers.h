#pragma once

#include <string_view>
#include <vector>

namespace Corvane {

/// Two to four numbers with dots between them: "1.2.3" has three. Empty for any other text.
std::vector<int> ReadVersionNumbers(std::string_view text);

} // namespace Corvane
