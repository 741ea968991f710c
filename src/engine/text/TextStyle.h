#pragma once

#include "engine/base/Values.h"
#include "engine/types/Described.h"

#include <memory>

namespace eng {

class Font;

ENUMERATION(HorizontalAlignment, Left, Centre, Right)
/// The middle is that of the capitals, so that short texts sit in the middle of their button.
ENUMERATION(VerticalAlignment, Top, Middle, Bottom)

enum class Markup {
    Tags, // <b>, <size=40>, <size=80%>, <color=#RRGGBBAA>, <link="id">, each with its end
    Raw, // every character is shown: for names and whatever else players type
};

/// How a text is set and painted.
struct TextStyle {
    std::shared_ptr<Font> font{};
    float size = 36; // of one em, in canvas units
    float smallestSize = 0; // a text too large for its box shrinks down to this; 0: it never shrinks
    float lineSpacing = 1; // 1: 1.2 em from line to line
    bool wraps = true;
    Markup markup = Markup::Tags;
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Top;

    Colour colour{};
    Colour ink{0x2A / 255.f, 0x1A / 255.f, 0x3E / 255.f};
    float outline = 0; // width of the ink around the letters in em; 0.1 for text over colour
    float drop = 0; // how far below the letters their ink shadow falls, in em; a wider outline covers it

    bool operator==(const TextStyle&) const = default;
};

} // namespace eng
