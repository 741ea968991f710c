#pragma once

#include "engine/text/TextStyle.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

class Material;
struct PaintList;

/// Where and how a text goes into a canvas' picture.
struct TextBrush {
    Mat4 place{1}; // from the box, whose lower left corner is 0, 0, to the canvas' plane
    float alpha = 1; // what the groups above leave of it
    std::shared_ptr<const Material> material{};
    std::optional<Rect> clip{};
    std::span<const float> characterAlphas{}; // by character, counted without tags; missing ones are 1
};

/// A line of a text in its box, y upwards from the box's lower left corner.
struct TextLine {
    float left = 0, width = 0, baseline = 0;
    uint32_t firstGlyph = 0, glyphCount = 0;
};

/// A glyph in its line.
struct PlacedGlyph {
    Font* font = nullptr;
    uint32_t index = 0; // in the font
    uint32_t character = 0; // the first it stands for, counted without tags
    uint32_t span = 0; // the tags that hold for it
    Vec2 pen{0};
    float size = 0; // of one em
    float advance = 0;
};

/// The characters of a <link="id">.
struct TextLink {
    std::string id;
    uint32_t firstCharacter = 0, characterCount = 0;
};

/// A text in a box. Keep it as long as the text is shown: what hasn't changed isn't done again, and a text of
/// about the same length, such as a counter, fits into the buffers of the last one.
class TextLayout {
public:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    /// Both cost next to nothing when nothing changes. Other colours, outlines and drops need no new layout.
    void set(std::string_view text, const TextStyle& style);
    void setBox(Vec2 size);

    /// What the text takes up at its own size, if its lines may be so wide. Leaves the box as it is.
    Vec2 preferredSize(float width = Unlimited) const;
    /// What it takes up in its box.
    Vec2 size() const;
    float shrinking() const; // 1: the text has its own size

    std::span<const TextLine> lines() const;
    std::span<const PlacedGlyph> glyphs() const; // from left to right in each line
    std::span<const TextLink> links() const;

    /// Adds the text to a canvas' picture: the ink of all letters first, then their faces.
    void paint(PaintList& list, const TextBrush& brush) const;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

} // namespace eng
