#pragma once

namespace eng {

/// For tools that show changed files: whoever asks for the next colour has data/palette.json read anew.
void forgetPalette();

} // namespace eng
