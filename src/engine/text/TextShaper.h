#pragma once

#include "engine/text/MarkedText.h"

namespace eng {

/// A glyph in reading order. Lengths are in em of the style's size, so one shaping serves every size.
struct ShapedGlyph {
    enum class Before : uint8_t {
        Joined, // belongs to the same character as the glyph before
        Tight, // a line is broken here only if a word is longer than the line
        Open, // a line may be broken here
    };

    Font* font = nullptr; // none for the end of a line
    uint32_t index = 0; // in the font
    uint32_t character = 0; // the first it stands for
    uint32_t span = 0;
    float advance = 0;
    Vec2 offset{0};
    float scale = 1;
    Before before = Before::Tight;
    uint8_t level = 0; // odd: from right to left; higher ones stand inside lower ones
    bool isBlank = false; // may stand beyond the line's end
};

/// Chooses the fonts and directions, and lets HarfBuzz choose and place the glyphs. A paragraph begins at the
/// right when the language does, otherwise when its first word does.
void shape(const MarkedText& text, Font& font, bool fromRight, std::vector<ShapedGlyph>& glyphs);

} // namespace eng
