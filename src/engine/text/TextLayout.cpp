/*
 * Turns a styled text into placed lines and glyphs, doing each step only when its input has
 * changed. `set` shapes the text into glyphs measured in em and in reading order; `setBox` only
 * stores the box. Both merely mark the placement as outdated, and the next getter that needs it
 * runs `place`, which chooses a size, breaks the lines and writes positions in the box's units.
 * The shaped glyphs don't depend on the box, so a new box costs no new shaping.
 */
#include "engine/text/TextLayout.h"

#include "engine/render/PaintList.h"
#include "engine/text/Font.h"
#include "engine/text/ReadingDirection.h"
#include "engine/text/TextPainter.h"
#include "engine/text/TextShaper.h"

#include <numeric>
#include <utility>

namespace eng {

namespace {

constexpr float LineHeight = 1.2f; // in em
constexpr float SpareHeight = 0.2f; // of a line's height, in em: no letter misses it if the box does
constexpr float Tolerance = 0.001f; // in em: a box of just the preferred width must not break the line

/// A line before it has a place; lengths in em of the style's size.
struct BrokenLine {
    uint32_t first = 0, end = 0; // glyphs in reading order, without the blanks at the end
    float width = 0, scale = 0; // scale: that of the largest glyph
};

struct Break {
    std::vector<BrokenLine> lines;
    float width = 0, height = 0;
    bool breaksWords = false;
};

/// The glyph that begins the next line when the line that starts at `first` is too long at `at`.
uint32_t breakWord(const std::vector<ShapedGlyph>& glyphs, uint32_t first, uint32_t at)
{
    // Goes back to the first glyph of the character at `at`, so that a character made of several
    // glyphs isn't torn apart.
    while (at > first && glyphs[at].before == ShapedGlyph::Before::Joined)
        --at;
    if (at > first)
        return at;
    // The line's first character alone is too wide. It is taken whole all the same: the result
    // must lie beyond `first`, or `breakLines` would not advance.
    do
        ++at;
    while (at < glyphs.size() && glyphs[at].before == ShapedGlyph::Before::Joined);
    return at;
}

/// The end of the line that starts at `first`.
uint32_t findLineEnd(const std::vector<ShapedGlyph>& glyphs, uint32_t first, float width, bool& breaksWords)
{
    // Equal to `first` means that no place for a break has been found yet.
    uint32_t lastOpen = first;
    float filled = 0;
    // With a width of 5 and advances of 1, "ab cd ef" is filled by glyphs 0 to 4. The blank at 5
    // may overhang; "e" at 6 is too much but open, so the line ends there.
    for (uint32_t at = first; at < glyphs.size(); ++at) {
        const ShapedGlyph& glyph = glyphs[at];
        // The end of a paragraph. At `first` itself it makes an empty line.
        if (!glyph.font)
            return at;
        if (glyph.before == ShapedGlyph::Before::Open)
            lastOpen = at;
        filled += glyph.advance;
        if (filled <= width + Tolerance || glyph.isBlank || at == first)
            continue;
        if (lastOpen > first)
            return lastOpen;
        // Only ever raised here; `breakLines` lowers it once for the whole text. `fits` then
        // refuses a size at which any word was torn.
        breaksWords = true;
        return breakWord(glyphs, first, at);
    }
    return static_cast<uint32_t>(glyphs.size());
}

void breakLines(const std::vector<ShapedGlyph>& glyphs, float width, float lineHeight, Break& result)
{
    result.lines.clear();
    result.width = result.height = 0;
    result.breaksWords = false;
    // A paragraph's end is stepped over, while a line broken for its width hands `end` itself to
    // the next. "a\n\nb" thus gives three lines, the middle one empty, and "a\n" gives one.
    for (uint32_t first = 0; first < glyphs.size();) {
        const uint32_t end = findLineEnd(glyphs, first, width, result.breaksWords);
        const bool isEnded = end < glyphs.size() && !glyphs[end].font;
        BrokenLine line{first, end};
        while (line.end > first && glyphs[line.end - 1].isBlank)
            --line.end;
        for (uint32_t i = first; i < line.end; ++i) {
            line.width += glyphs[i].advance;
            line.scale = std::max(line.scale, glyphs[i].scale);
        }
        // Without visible glyphs the line would have no height; its first blank or paragraph end
        // lends its scale.
        if (line.end == first)
            line.scale = glyphs[first].scale;
        result.lines.push_back(line);
        result.width = std::max(result.width, line.width);
        result.height += line.scale * lineHeight;
        first = isEnded ? end + 1 : end;
    }
}

/// Puts a line's glyphs into the order in which they stand from left to right.
void orderFromLeft(
    const std::vector<ShapedGlyph>& glyphs, const BrokenLine& line, std::vector<uint32_t>& order)
{
    order.resize(line.end - line.first);
    std::iota(order.begin(), order.end(), line.first);
    uint8_t highest = 0;
    for (const uint32_t i : order)
        highest = std::max(highest, glyphs[i].level);
    // Reversing from the highest level down puts nested directions right. Levels 0 0 1 1 2 2 turn
    // 0 1 2 3 4 5 first into 0 1 2 3 5 4, then into 0 1 4 5 3 2: the inner pair reads from left to
    // right again.
    for (uint8_t level = highest; level > 0; --level) {
        const auto isInside = [&](uint32_t i) { return glyphs[i].level >= level; };
        for (auto begin = order.begin(); begin != order.end();) {
            begin = std::find_if(begin, order.end(), isInside);
            const auto end = std::find_if_not(begin, order.end(), isInside);
            std::reverse(begin, end);
            begin = end;
        }
    }
}

} // namespace

// `marked` and `shaped` follow from the text and style. `shrinking`, `broken`, `lines` and
// `glyphs` also follow from the box and may be relied on only after `place`.
struct TextLayout::State {
    std::string text;
    TextStyle style;
    Vec2 box{Unlimited};
    bool fromRight = false; // the language that it was shaped for

    MarkedText marked;
    std::vector<ShapedGlyph> shaped;
    bool isPlaced = false;
    float shrinking = 1;
    Break broken;
    std::vector<TextLine> lines;
    std::vector<PlacedGlyph> glyphs;

    float lineHeight() const { return LineHeight * style.lineSpacing; }

    void breakAt(float scale, Break& result) const
    {
        // Shrinking widens the room instead of narrowing the glyphs: a box of 100 at size 20 holds
        // 5 em, and 10 em at scale 0.5.
        const float width = style.wraps ? box.x / (style.size * scale) : Unlimited;
        breakLines(shaped, width, lineHeight(), result);
    }

    bool fits(float scale, const Break& result) const
    {
        // Three lines of 1.2 em take up 3.6 em but need only 3.4 em of room, because the spare
        // height is let off once for the whole text.
        const Vec2 room = box / (style.size * scale);
        return !result.breaksWords && result.width <= room.x + Tolerance
            && result.height - SpareHeight <= room.y + Tolerance;
    }

    // Halves the range between a size that is too large and the smallest allowed one. The smallest
    // is taken untested, so a text that fits at no size keeps it and overflows. Eight steps leave
    // 1/256 of the range: from 20 to 40, less than 0.1.
    void chooseSize()
    {
        shrinking = 1;
        breakAt(1, broken);
        if (style.smallestSize <= 0 || style.smallestSize >= style.size || fits(1, broken))
            return;
        float tooLarge = 1;
        shrinking = style.smallestSize / style.size;
        for (int step = 0; step < 8; ++step) {
            const float middle = (shrinking + tooLarge) / 2;
            breakAt(middle, broken);
            (fits(middle, broken) ? shrinking : tooLarge) = middle;
        }
        // The last size tried may have been one that was too large, so the lines are broken again
        // for the chosen one.
        breakAt(shrinking, broken);
    }

    float topOfFirstLine(float height) const
    {
        // An unlimited box has no top to hang from, so the text stands on 0. Otherwise, with y
        // upwards, a height of 40 centred in 100 begins at 70 and ends at 30.
        if (style.vertical == VerticalAlignment::Bottom || box.y == Unlimited)
            return height;
        return style.vertical == VerticalAlignment::Top ? box.y : (box.y + height) / 2;
    }

    float leftOf(float width) const
    {
        if (box.x == Unlimited)
            return 0;
        if (style.horizontal == HorizontalAlignment::Centre)
            return (box.x - width) / 2;
        // Reading from the right swaps the sides: what is aligned to the right then stands at the
        // left, and the other way round.
        const bool isAtRight = (style.horizontal == HorizontalAlignment::Right) != fromRight;
        return isAtRight ? box.x - width : 0;
    }

    void place()
    {
        // Marked as done at once, so an empty text isn't tried again at each getter either.
        if (std::exchange(isPlaced, true))
            return;
        lines.clear();
        glyphs.clear();
        if (shaped.empty())
            return;
        chooseSize();
        const float size = style.size * shrinking;
        // A text that is wholly in another script is centred by the capitals of its own font.
        const float capHeight = (shaped.front().font ? shaped.front().font : style.font.get())->capHeight();
        float top = topOfFirstLine(broken.height * size);
        for (const BrokenLine& line : broken.lines) {
            const float height = line.scale * lineHeight() * size;
            // Centres the capitals in the line. With the top at 100, a height of 24 and capitals
            // of 14, the baseline is at 81: 5 remain above the capitals and 5 below.
            placeLine(line, size, top - (height + capHeight * line.scale * size) / 2);
            top -= height;
        }
    }

    void placeLine(const BrokenLine& line, float size, float baseline)
    {
        static thread_local std::vector<uint32_t> order;
        orderFromLeft(shaped, line, order);
        const float width = line.width * size, left = leftOf(width);
        // Must come before the glyphs are added, as it notes where they will begin. Blanks trimmed
        // from the line's end get no placed glyph.
        lines.push_back({left, width, baseline, static_cast<uint32_t>(glyphs.size()), line.end - line.first});
        Vec2 pen(left, baseline);
        for (const uint32_t i : order) {
            const ShapedGlyph& glyph = shaped[i];
            glyphs.push_back({glyph.font, glyph.index, glyph.character, glyph.span, pen + glyph.offset * size,
                glyph.scale * size, glyph.advance * size});
            pen.x += glyph.advance * size;
        }
    }
};

TextLayout::TextLayout()
    : m_state(std::make_unique<State>())
{
}

TextLayout::~TextLayout() = default;
// A layout that was moved from has no state left; only assign to it or destroy it.
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::set(std::string_view text, const TextStyle& style)
{
    State& state = *m_state;
    const TextStyle& old = state.style;
    // What shaping depends on. The size counts because it goes into reading the markup.
    const bool isShaped = text == state.text && style.font == old.font && style.markup == old.markup
        && style.size == old.size && state.fromRight == readsFromRight();
    const bool isPlaced = isShaped && style.smallestSize == old.smallestSize
        && style.lineSpacing == old.lineSpacing && style.wraps == old.wraps
        && style.horizontal == old.horizontal && style.vertical == old.vertical;
    // `old` refers to the stored style, so the comparisons stand before it is overwritten. A
    // placement already outdated by `setBox` stays outdated.
    state.isPlaced = state.isPlaced && isPlaced;
    state.style = style;
    if (isShaped)
        return;
    state.text = text;
    state.fromRight = readsFromRight();
    state.marked.read(text, style.markup, style.size);
    state.shaped.clear();
    // Without a font there are no glyphs, and the layout counts as empty.
    if (style.font)
        shape(state.marked, *style.font, state.fromRight, state.shaped);
}

void TextLayout::setBox(Vec2 size)
{
    if (m_state->box == size)
        return;
    m_state->box = size;
    m_state->isPlaced = false;
}

Vec2 TextLayout::preferredSize(float width) const
{
    // A separate result, so that asking for a size leaves the lines placed in the box untouched.
    static thread_local Break broken;
    const TextStyle& style = m_state->style;
    breakLines(m_state->shaped, style.wraps ? width / style.size : Unlimited, m_state->lineHeight(), broken);
    return Vec2(broken.width, broken.height) * style.size;
}

Vec2 TextLayout::size() const
{
    m_state->place();
    // An empty text leaves `broken` as it was, so the lines decide.
    if (m_state->lines.empty())
        return Vec2(0);
    return Vec2(m_state->broken.width, m_state->broken.height) * (m_state->style.size * m_state->shrinking);
}

float TextLayout::shrinking() const
{
    m_state->place();
    return m_state->shrinking;
}

std::span<const TextLine> TextLayout::lines() const
{
    m_state->place();
    // The span points into the state and holds only until the layout is placed anew.
    return m_state->lines;
}

std::span<const PlacedGlyph> TextLayout::glyphs() const
{
    m_state->place();
    return m_state->glyphs;
}

std::span<const TextLink> TextLayout::links() const
{
    return m_state->marked.links();
}

void TextLayout::paint(PaintList& list, const TextBrush& brush) const
{
    paintText(glyphs(), m_state->marked, m_state->style, brush, list);
}

} // namespace eng
