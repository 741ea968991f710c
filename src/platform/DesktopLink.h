#pragma once

#include <string>

namespace Corvane {

/// Lets the desktop open a page or a new mail in the player's own program. Only "https:" and "mailto:": what
/// else a link names could start anything. False if it isn't one, or nobody opens links here.
bool OpenOnDesktop(const std::string& link);

/// A text as a part of a link.
std::string ToLinkText(std::string_view text);

} // namespace Corvane
