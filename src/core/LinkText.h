#pragma once

#include <string>
#include <string_view>

namespace Corvane {

/// A text as a part of a link: "a b" is "a%20b".
std::string ToLinkText(std::string_view text);

} // namespace Corvane
