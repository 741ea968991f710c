#include "engine/text/TextLayout.h"

#include "Allocations.h"
#include "engine/data/Text.h"
#include "engine/render/PaintList.h"
#include "engine/text/MarkedText.h"
#include "engine/text/ReadingDirection.h"
#include "engine/text/TestFonts.h"

using namespace eng;

namespace {

std::string ascii(std::span<const uint32_t> characters)
{
    std::string text;
    for (const uint32_t character : characters)
        text += character < 0x80 ? static_cast<char>(character) : '?';
    return text;
}

/// Each line's characters from left to right, "|" between lines.
std::string shown(const TextLayout& layout, std::u32string_view text)
{
    std::string result;
    for (const TextLine& line : layout.lines()) {
        result += result.empty() ? "" : "|";
        for (const PlacedGlyph& glyph : layout.glyphs().subspan(line.firstGlyph, line.glyphCount)) {
            const char32_t character = text[glyph.character];
            result += character < 0x80 ? static_cast<char>(character)
                                       : static_cast<char>('A' + character - U'א');
        }
    }
    return result;
}

std::string toUtf8(std::u32string_view text)
{
    std::string result;
    for (const char32_t character : text)
        appendUtf8(result, character);
    return result;
}

float widthOf(const char* text, const TextStyle& style)
{
    TextLayout layout;
    layout.set(text, style);
    return layout.preferredSize().x;
}

} // namespace

TEST(Text, TagsStyleAndWhatIsNoneShowsAsWritten)
{
    struct Case {
        const char* why;
        const char* text;
        const char* shown;
        size_t spans;
    };
    const Case cases[] = {
        {"each change begins a span", "a<b>b</b>c", "abc", 3},
        {"tags at one place share a span", "<b><color=#F00>x", "x", 1},
        {"unknown", "a<i>b</i>", "a<i>b</i>", 1},
        {"no colour", "<color=#12345>x", "<color=#12345>x", 1},
        {"colours have names too", "<color=yellow>x</color>y", "xy", 2},
        {"no size", "<size=-4>x<size=1e>y<size=nan>", "<size=-4>x<size=1e>y<size=nan>", 1},
        {"an end without a beginning", "x</b>", "x</b>", 1},
        {"never closed", "1 < 2 <b", "1 < 2 <b", 1},
        {"a sign before a tag", "<<b>x", "<x", 2},
        {"a link is no change of style", "<link=\"card\">x</link>", "x", 1},
        {"no UTF-8", "a\xC3(", "a?(", 1},
    };
    MarkedText marked;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        marked.read(c.text, Markup::Tags, 40);
        EXPECT_EQ(ascii(marked.characters()), c.shown);
        EXPECT_EQ(marked.spans().size(), c.spans);
    }
    marked.read("<b>Rex</b>", Markup::Raw, 40);
    EXPECT_EQ(ascii(marked.characters()), "<b>Rex</b>");
}

TEST(Text, TagsMayCrossEachOther)
{
    MarkedText marked;
    marked.read("<size=60>a<size=50%>b<link=\"x\"><b>c</size>d</b>e</link></size>f", Markup::Tags, 40);
    const std::vector<TextSpan>& spans = marked.spans();
    ASSERT_EQ(spans.size(), 6u);
    const float scales[] = {1.5f, 0.5f, 0.5f, 1.5f, 1.5f, 1};
    for (uint32_t i = 0; i < 6; ++i) {
        EXPECT_EQ(spans[i].firstCharacter, i);
        EXPECT_FLOAT_EQ(spans[i].scale, scales[i]);
        EXPECT_EQ(spans[i].isBold, i == 2 || i == 3);
    }
    ASSERT_EQ(marked.links().size(), 1u);
    EXPECT_EQ(marked.links()[0].firstCharacter, 2u);
    EXPECT_EQ(marked.links()[0].characterCount, 3u);
}

TEST(Text, StaysOfASizeThatCanBeDrawn)
{
    MarkedText marked;
    marked.read("<size=0.0001%>a<size=1e30>b", Markup::Tags, 40);
    ASSERT_EQ(marked.spans().size(), 2u);
    EXPECT_FLOAT_EQ(marked.spans()[0].scale, 0.1f);
    EXPECT_FLOAT_EQ(marked.spans()[1].scale, 10);
}

TEST(Text, LinesBreakWhereTheyMay)
{
    const TextStyle style{.font = textFont(), .size = 40};
    struct Case {
        const char* why;
        std::u32string text;
        const char* widest; // the box is as wide as this
        const char* lines;
    };
    const Case cases[] = {
        {"just wide enough", U"aa bb", "aa bb", "aa bb"},
        {"blanks hang over the end and take no room", U"aa   aa", "aa", "aa|aa"},
        {"the text's own lines", U"a\n\nb", "aa", "a||b"},
        {"a word longer than the line is cut", U"aaaa a", "aaa", "aaa|a a"},
        {"after a hyphen between words", U"aa-bb", "aa-", "aa-|bb"},
        {"never before a number's minus", U"a -5", "a -", "a|-5"},
        {"Hebrew from right to left, its numbers not", U"a אב 12 גד", "a 12 mmmmm", "a DC 12 BA"},
        {"each line has its own order", U"אב גד", "mm", "BA|DC"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        TextLayout layout;
        layout.set(toUtf8(c.text), style);
        layout.setBox({widthOf(c.widest, style), 400});
        EXPECT_EQ(shown(layout, c.text), c.lines);
    }
}

TEST(Text, BeginsAtTheRightInALanguageThatIsReadFromThere)
{
    struct Case {
        const char* why;
        std::u32string text;
        HorizontalAlignment horizontal;
        const char* fromLeft;
        const char* fromRight;
        float left; // of the line, as a share of the room beside it
    };
    const Case cases[] = {
        {"a name at its beginning doesn't turn it", U"Rex אב", HorizontalAlignment::Left, "Rex BA", "BA Rex",
            1},
        {"a foreign sentence ends at the left", U"Rex!", HorizontalAlignment::Right, "Rex!", "!Rex", 0},
        {"the middle stays the middle", U"אב", HorizontalAlignment::Centre, "BA", "BA", 0.5f},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        TextLayout layout;
        const TextStyle style{.font = textFont(), .size = 40, .horizontal = c.horizontal};
        layout.set(toUtf8(c.text), style);
        EXPECT_EQ(shown(layout, c.text), c.fromLeft);
        setReadsFromRight(true);
        layout.set(toUtf8(c.text), style);
        layout.setBox({400, 100});
        EXPECT_EQ(shown(layout, c.text), c.fromRight);
        EXPECT_NEAR(layout.lines()[0].left, c.left * (400 - layout.lines()[0].width), 0.01f);
        setReadsFromRight(false);
    }
}

TEST(Text, ShrinksUntilItFitsWithoutCuttingWords)
{
    TextStyle style{.font = textFont(), .size = 40, .smallestSize = 10};
    const float word = widthOf("Catapults", style);
    struct Case {
        const char* why;
        const char* text;
        bool wraps;
        Vec2 box;
        float smallest, largest; // of what may be left of its size
    };
    const Case cases[] = {
        {"it fits", "Catapults", true, {word, 48}, 1, 1},
        {"half the width", "Catapults", true, {word / 2, 100}, 0.49f, 0.501f},
        {"half the width in one line", "Catapults", false, {word / 2, 100}, 0.49f, 0.501f},
        {"too high: rather smaller than three lines", "Catapults Catapults Catapults", true, {word, 48}, 0.3f,
            0.51f},
        {"never below its smallest size", "Catapults", true, {word / 9, 100}, 0.25f, 0.25f},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        style.wraps = c.wraps;
        TextLayout layout;
        layout.set(c.text, style);
        layout.setBox(c.box);
        EXPECT_GE(layout.shrinking(), c.smallest);
        EXPECT_LE(layout.shrinking(), c.largest);
    }
}

TEST(Text, TakesMissingCharactersFromTheNextFont)
{
    TextLayout layout;
    layout.set(toUtf8(U"A Я. שe\u0301"), {.font = titleFont()});
    const Font* const expected[] = {titleFont().get(), titleFont().get(), textFont().get(), textFont().get(),
        textFont().get(), otherFont().get(), titleFont().get()};
    ASSERT_EQ(layout.glyphs().size(), std::size(expected));
    for (size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(layout.glyphs()[i].font, expected[i]) << i;
}

TEST(Text, CountersAllocateNothing)
{
    TextLayout layout;
    PaintList list;
    const TextStyle style{.font = titleFont(), .size = 40, .smallestSize = 20, .outline = 0.1f};
    layout.setBox({60, 50});
    const auto show = [&](int number) {
        char text[16];
        std::snprintf(text, sizeof text, "%d", number);
        layout.set(text, style);
        list.clear();
        layout.paint(list, {});
    };
    for (const int number :
        {1234567890, 1000000}) // every digit is drawn once, and the buffers have their size
        show(number);
    const Allocations allocations;
    for (int number = 1000000; number < 1000100; ++number)
        show(number);
    EXPECT_EQ(allocations.since(), 0u);
}
