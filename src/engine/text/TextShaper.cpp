/*
 * Turns a marked text into glyphs in reading order, with the places where lines may break. Fonts
 * and scripts are chosen by character for the whole text, directions by paragraph. Stretches that
 * agree in all three go to HarfBuzz as one run, and each newline becomes a glyph without a font.
 * Last, the scales of the tags are applied, so the advances and offsets that callers get already
 * contain them.
 */
#include "engine/text/TextShaper.h"

#include "engine/text/Font.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>

namespace eng {

namespace {

// HarfBuzz answers in whole numbers; divided by this they are em, so 32768 becomes 0.5.
constexpr float UnitsPerEm = 65536;

hb_unicode_general_category_t categoryOf(uint32_t character)
{
    return hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
}

bool isIn(hb_unicode_general_category_t category, std::initializer_list<hb_unicode_general_category_t> list)
{
    return std::find(list.begin(), list.end(), category) != list.end();
}

template <class Value> bool isBetween(Value value, Value first, Value last)
{
    return value >= first && value <= last;
}

bool isLetterOrNumber(hb_unicode_general_category_t category)
{
    // Relies on the order of HarfBuzz's enumeration, where the kinds of letters stand in one
    // unbroken row and those of numbers in another.
    return isBetween(category, HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER,
               HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER)
        || isBetween(
            category, HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER, HB_UNICODE_GENERAL_CATEGORY_OTHER_NUMBER);
}

bool isBlank(uint32_t character)
{
    // These count as ordinary characters: they offer no break and aren't trimmed from a line's
    // end.
    constexpr uint32_t NoBreak = 0xA0, FigureSpace = 0x2007, NarrowNoBreak = 0x202F;
    if (character == NoBreak || character == FigureSpace || character == NarrowNoBreak)
        return false;
    return character == ' ' || categoryOf(character) == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR;
}

/// Scripts whose words aren't parted by blanks: a line may end after nearly every character.
bool isIdeograph(uint32_t character)
{
    // The first range also holds kana and East Asian punctuation, so `mayBreakBefore` must still
    // look at brackets and full stops.
    static constexpr std::pair<uint32_t, uint32_t> Ranges[]
        = {{0x2E80, 0x9FFF}, {0xAC00, 0xD7AF}, {0xF900, 0xFAFF}, {0xFF00, 0xFFEF}, {0x20000, 0x3FFFF}};
    return std::any_of(std::begin(Ranges), std::end(Ranges),
        [&](const auto& range) { return isBetween(character, range.first, range.second); });
}

// Needs a character before: `at` must be at least 1.
bool mayBreakBefore(const std::vector<uint32_t>& characters, size_t at)
{
    constexpr uint32_t ZeroWidthSpace = 0x200B, Hyphen = 0x2010, ShortDash = 0x2013, LongDash = 0x2014;
    const uint32_t before = characters[at - 1], after = characters[at];
    // The break comes after the last of several blanks, so they all stay at the end of the upper
    // line.
    if (isBlank(after))
        return false;
    if (isBlank(before) || before == ZeroWidthSpace)
        return after != '%'; // it stays with its number
    // "well-known" may be parted after its hyphen, but "3-4" may not, nor a minus that follows a
    // blank, as in "x -y".
    if (before == '-' || before == Hyphen || before == ShortDash || before == LongDash)
        return at >= 2 && isLetterOrNumber(categoryOf(characters[at - 2]))
            && isLetterOrNumber(categoryOf(after))
            && categoryOf(after) != HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER;
    if (!isIdeograph(before) && !isIdeograph(after))
        return false;
    // From here on at least one neighbour is an ideograph. An opening bracket must not end a line,
    // and a full stop or closing bracket must not begin one.
    const bool opens = isIn(categoryOf(before),
        {HB_UNICODE_GENERAL_CATEGORY_OPEN_PUNCTUATION, HB_UNICODE_GENERAL_CATEGORY_INITIAL_PUNCTUATION});
    const bool closes = isIn(categoryOf(after),
        {HB_UNICODE_GENERAL_CATEGORY_CLOSE_PUNCTUATION, HB_UNICODE_GENERAL_CATEGORY_FINAL_PUNCTUATION,
            HB_UNICODE_GENERAL_CATEGORY_OTHER_PUNCTUATION, HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER,
            HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK});
    return !opens && !closes;
}

/// Shapes one text. All texts share the buffers of one shaper, so those of a usual length allocate nothing.
class Shaper {
public:
    Shaper()
        : m_buffer(hb_buffer_create())
    {
    }
    ~Shaper() { hb_buffer_destroy(m_buffer); }
    // A copy would destroy the same buffer a second time.
    Shaper(const Shaper&) = delete;
    Shaper& operator=(const Shaper&) = delete;

    void shape(const MarkedText& text, Font& font, bool fromRight, std::vector<ShapedGlyph>& glyphs)
    {
        glyphs.clear();
        const std::vector<uint32_t>& characters = text.characters();
        chooseFonts(characters, font);
        chooseScripts(characters);
        // Level 0 is from left to right. `chooseLevels` leaves plain paragraphs alone and counts
        // on finding these zeros.
        m_levels.assign(characters.size(), 0);
        for (size_t first = 0; first < characters.size();) {
            const auto lineEnd
                = std::find(characters.begin() + static_cast<ptrdiff_t>(first), characters.end(), '\n');
            const auto end = static_cast<size_t>(lineEnd - characters.begin());
            chooseLevels(characters, first, end, fromRight);
            while (first < end)
                first = shapeRun(characters, first, end, glyphs);
            // The newline isn't shaped, yet it keeps its place in the text, so that it too gets a
            // span and a scale for the height of an empty line.
            if (end < characters.size())
                glyphs.push_back({.character = static_cast<uint32_t>(end)});
            first = end + 1;
        }
        applySpans(text, glyphs);
    }

private:
    void chooseFonts(const std::vector<uint32_t>& characters, Font& font)
    {
        m_fonts.resize(characters.size());
        // Goes forward because each choice may rest on the one before.
        for (size_t i = 0; i < characters.size(); ++i)
            m_fonts[i] = i > 0 && keepsFont(characters, i) ? m_fonts[i - 1] : &font.fontFor(characters[i]);
    }

    /// Marks and blanks look right only in the font of the letters that they follow.
    bool keepsFont(const std::vector<uint32_t>& characters, size_t at) const
    {
        const Font& font = *m_fonts[at - 1];
        const hb_unicode_general_category_t category = categoryOf(characters[at]);
        // Letters and numbers choose anew, otherwise a font taken for one foreign letter would
        // last through the words after it.
        if (isLetterOrNumber(category))
            return false;
        // Format characters, such as joiners, stay even if the font lacks them: a change of font
        // would split the run that they act on.
        if (category == HB_UNICODE_GENERAL_CATEGORY_FORMAT || font.has(characters[at]))
            return true;
        uint32_t composed = 0;
        // An "e" with a combining acute keeps its font if that has "é", even when it has no
        // separate accent.
        return hb_unicode_compose(
                   hb_unicode_funcs_get_default(), characters[at - 1], characters[at], &composed)
            && font.has(composed);
    }

    void chooseScripts(const std::vector<uint32_t>& characters)
    {
        const auto isOwn = [](hb_script_t script) {
            return script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED && script != HB_SCRIPT_UNKNOWN;
        };
        m_scripts.resize(characters.size());
        hb_script_t current = HB_SCRIPT_LATIN;
        for (size_t i = 0; i < characters.size(); ++i) {
            const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), characters[i]);
            // Digits, blanks and punctuation take the script of what stands before them, so they
            // don't split a run. Before the first letter that is Latin.
            current = isOwn(script) ? script : current;
            m_scripts[i] = current;
        }
    }

    void chooseLevels(const std::vector<uint32_t>& characters, size_t first, size_t end, bool fromRight)
    {
        constexpr uint32_t FirstFromRight = 0x590; // Hebrew; no character before it runs from right to left
        const auto begin = characters.begin();
        const bool isPlain
            = std::all_of(begin + static_cast<ptrdiff_t>(first), begin + static_cast<ptrdiff_t>(end),
                [](uint32_t character) { return character < FirstFromRight; });
        // In a language read from the right even a plain paragraph needs levels, as its Latin
        // words then stand inside a line that runs the other way.
        if (first == end || (isPlain && !fromRight))
            return;
        const auto count = static_cast<FriBidiStrIndex>(end - first);
        m_bidiTypes.resize(end - first);
        m_bracketTypes.resize(end - first);
        // The bracket types are worked out from these, so the order matters.
        fribidi_get_bidi_types(&characters[first], count, m_bidiTypes.data());
        fribidi_get_bracket_types(&characters[first], count, m_bidiTypes.data(), m_bracketTypes.data());
        // ON leaves the choice to FriBidi, which goes by the first character with a direction of
        // its own.
        FriBidiParType direction = fromRight ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_ON;
        static_cast<void>(fribidi_get_par_embedding_levels_ex(
            m_bidiTypes.data(), m_bracketTypes.data(), count, &direction, &m_levels[first]));
    }

    /// Shapes the characters from `first` on that share font, script and direction; answers their end.
    size_t shapeRun(
        const std::vector<uint32_t>& characters, size_t first, size_t limit, std::vector<ShapedGlyph>& glyphs)
    {
        // A run holds at least one character, so the caller's loop advances.
        size_t end = first + 1;
        while (end < limit && m_fonts[end] == m_fonts[first] && m_scripts[end] == m_scripts[first]
            && m_levels[end] == m_levels[first])
            ++end;

        const bool fromRight = m_levels[first] & 1;
        hb_buffer_clear_contents(m_buffer);
        // HarfBuzz gets the whole text and the run's place in it. It thus sees the neighbours,
        // which matters for joined scripts, and its clusters are indices into `characters`.
        hb_buffer_add_utf32(m_buffer, characters.data(), static_cast<int>(characters.size()),
            static_cast<unsigned>(first), static_cast<int>(end - first));
        // Clearing the buffer also resets direction and script, so both are set for every run.
        hb_buffer_set_direction(m_buffer, fromRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(m_buffer, m_scripts[first]);
        hb_shape(m_fonts[first]->shaping(), m_buffer, nullptr, 0);

        unsigned count = 0;
        const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(m_buffer, &count);
        const hb_glyph_position_t* const positions = hb_buffer_get_glyph_positions(m_buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            // HarfBuzz gives glyphs from left to right even for a run from the right. Reading
            // those backwards restores reading order, which breaking lines and applying spans
            // need.
            const unsigned at = fromRight ? count - 1 - i : i;
            const uint32_t character = infos[at].cluster;
            ShapedGlyph& glyph = glyphs.emplace_back();
            glyph.font = m_fonts[first];
            glyph.index = infos[at].codepoint;
            glyph.character = character;
            glyph.advance = static_cast<float>(positions[at].x_advance) / UnitsPerEm;
            glyph.offset = Vec2(positions[at].x_offset, positions[at].y_offset) / UnitsPerEm;
            glyph.level = static_cast<uint8_t>(m_levels[first]);
            glyph.isBlank = isBlank(characters[character]);
            // One character may give several glyphs, of which the later ones are joined to the
            // first. A ligature is the reverse: one glyph that carries the index of its first
            // character.
            if (glyphs.size() > 1 && glyphs[glyphs.size() - 2].character == character)
                glyph.before = ShapedGlyph::Before::Joined;
            else if (character > 0 && mayBreakBefore(characters, character))
                glyph.before = ShapedGlyph::Before::Open;
        }
        return end;
    }

    static void applySpans(const MarkedText& text, std::vector<ShapedGlyph>& glyphs)
    {
        const std::vector<TextSpan>& spans = text.spans();
        uint32_t span = 0;
        for (ShapedGlyph& glyph : glyphs) {
            // One pass is enough because the glyphs' characters don't go down. With spans from 0,
            // 4 and 4, character 3 gets the first and character 4 the last.
            while (span + 1 < spans.size() && spans[span + 1].firstCharacter <= glyph.character)
                ++span;
            glyph.span = span;
            glyph.scale = spans[span].scale;
            glyph.advance *= glyph.scale;
            glyph.offset *= glyph.scale;
        }
    }

    hb_buffer_t* m_buffer;
    std::vector<Font*> m_fonts; // these are by character
    std::vector<hb_script_t> m_scripts;
    std::vector<FriBidiLevel> m_levels;
    std::vector<FriBidiCharType> m_bidiTypes; // these of one paragraph
    std::vector<FriBidiBracketType> m_bracketTypes;
};

} // namespace

void shape(const MarkedText& text, Font& font, bool fromRight, std::vector<ShapedGlyph>& glyphs)
{
    // One for each thread, since its buffers are overwritten by every call.
    static thread_local Shaper shaper;
    shaper.shape(text, font, fromRight, glyphs);
}

} // namespace eng
