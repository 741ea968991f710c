/*
 * Converts between UTF-8 and UTF-16, and measures, compares and trims UTF-8 texts. Decoding rests
 * on `firstOf`, which reads one character and tells how many bytes to step over. `forEachUnit`
 * turns that into 16-bit units for both conversions and for `utf16Length`, so the length agrees
 * with what they produce. The way back runs through `fromUtf16`, which joins surrogate pairs and
 * leaves the encoding to `appendUtf8`.
 */
#include "engine/data/Text.h"

#include <clocale>
#include <cwctype>

namespace eng {

namespace {

constexpr char32_t Unknown = 0xFFFD;

struct Character {
    char32_t code = Unknown;
    size_t size = 1;
};

/// The first character; what isn't valid counts as one unknown character for each byte.
Character firstOf(std::string_view text)
{
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
    const uint8_t lead = byte(0);
    if (lead < 0x80)
        return {lead, 1};
    const size_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // Bytes below 0xC2 are continuation bytes or could only begin overlong forms; those above 0xF4
    // would lead beyond 0x10FFFF.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < size)
        return {};
    // Keeps the lead's own bits: the mask is 0x1F, 0x0F or 0x07 for two, three or four bytes. E2
    // 82 AC grows from 0x2 over 0x82 to 0x20AC.
    char32_t code = lead & (0x7F >> size);
    for (size_t i = 1; i < size; ++i) {
        if ((byte(i) & 0xC0) != 0x80)
            return {};
        code = code << 6 | (byte(i) & 0x3F);
    }
    // The least code that needs each size. E0 81 81 would give 0x41, which fits in one byte, so it
    // is refused, as are surrogates.
    constexpr char32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    if (code < Least[size] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))
        return {};
    return {code, size};
}

template <class Call> void forEachUnit(std::string_view text, Call&& call)
{
    while (!text.empty()) {
        const Character character = firstOf(text);
        text.remove_prefix(character.size);
        if (character.code < 0x10000) {
            call(static_cast<char16_t>(character.code));
        } else {
            // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that pairs leave out:
            // 0x1F600 becomes 0xD83D and 0xDE00.
            call(static_cast<char16_t>(0xD7C0 + (character.code >> 10)));
            call(static_cast<char16_t>(0xDC00 + (character.code & 0x3FF)));
        }
    }
}

/// Where two units that differ stand in the order of 16-bit units, asked of their first differing characters.
char32_t orderOf(char32_t code)
{
    // Gives the first 16-bit unit. That of a pair is below 0xE000, so 0x10000 comes before 0xFFFD.
    return code < 0x10000 ? code : 0xD7C0 + (code >> 10);
}

} // namespace

char32_t takeCharacter(std::string_view& text)
{
    const Character character = firstOf(text);
    text.remove_prefix(character.size);
    return character.code;
}

void appendUtf8(std::string& text, char32_t code)
{
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (code < 0x80)
        return add(code);
    if (code < 0x800) {
        add(0xC0 | code >> 6);
    } else {
        if (code < 0x10000) {
            add(0xE0 | code >> 12);
        } else {
            add(0xF0 | code >> 18);
            add(0x80 | (code >> 12 & 0x3F));
        }
        add(0x80 | (code >> 6 & 0x3F));
    }
    add(0x80 | (code & 0x3F));
}

std::u16string toUtf16(std::string_view text)
{
    std::u16string units;
    // Enough for any text: no character has more units than bytes.
    units.reserve(text.size());
    forEachUnit(text, [&](char16_t unit) { units += unit; });
    return units;
}

std::string fromUtf16(std::u16string_view units)
{
    std::string text;
    text.reserve(units.size());
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t code = units[i];
        if (code >= 0xD800 && code < 0xE000) {
            const char32_t low = i + 1 < units.size() ? units[i + 1] : 0;
            const bool isPair = code < 0xDC00 && low >= 0xDC00 && low < 0xE000;
            // A lone half becomes U+FFFD here, because `appendUtf8` encodes whatever code it gets.
            code = isPair ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : Unknown;
            i += isPair;
        }
        appendUtf8(text, code);
    }
    return text;
}

Bytes toUtf16Bytes(std::string_view text)
{
    Bytes bytes;
    bytes.reserve(text.size() * 2);
    forEachUnit(text, [&](char16_t unit) {
        bytes.push_back(static_cast<uint8_t>(unit));
        bytes.push_back(static_cast<uint8_t>(unit >> 8));
    });
    return bytes;
}

std::string fromUtf16Bytes(ByteView bytes)
{
    std::u16string units(bytes.size() / 2, u'\0');
    for (size_t i = 0; i < units.size(); ++i)
        units[i] = static_cast<char16_t>(bytes[2 * i] | bytes[2 * i + 1] << 8);
    // A single byte left at the end shows up as U+FFFD instead of vanishing.
    if (bytes.size() % 2 > 0)
        units += static_cast<char16_t>(Unknown);
    return fromUtf16(units);
}

size_t utf16Length(std::string_view text)
{
    size_t length = 0;
    forEachUnit(text, [&](char16_t) { ++length; });
    return length;
}

std::strong_ordering compareUtf16(std::string_view a, std::string_view b)
{
    while (!a.empty() && !b.empty()) {
        const Character x = firstOf(a), y = firstOf(b);
        if (x.code != y.code) {
            const auto byFirstUnit = orderOf(x.code) <=> orderOf(y.code);
            // Different codes with the same first unit are pairs that share their high half, so
            // the codes order the low halves.
            return byFirstUnit != 0 ? byFirstUnit : x.code <=> y.code;
        }
        a.remove_prefix(x.size);
        b.remove_prefix(y.size);
    }
    // At least one text is used up here; the one with something left comes later.
    return a.size() <=> b.size();
}

std::string_view trimmed(std::string_view text)
{
    constexpr std::string_view Blanks = " \t\r\n";
    const size_t from = text.find_first_not_of(Blanks);
    return from == text.npos ? "" : text.substr(from, text.find_last_not_of(Blanks) + 1 - from);
}

bool equalIgnoringAsciiCase(std::string_view a, std::string_view b)
{
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : +c; };
    if (a.size() != b.size())
        return false;
    for (size_t i = 0; i < a.size(); ++i)
        if (lower(a[i]) != lower(b[i]))
            return false;
    return true;
}

bool equalIgnoringCase(std::string_view a, std::string_view b)
{
    // Made once and kept. Where the system lacks this locale it is null, and characters are
    // compared with their case.
    static const locale_t Unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const auto takeLower = [](std::string_view& text) {
        const char32_t character = takeCharacter(text);
        return Unicode ? towlower_l(static_cast<wint_t>(character), Unicode) : character;
    };
    // Sizes aren't compared first, since the two cases of a letter may take different numbers of
    // bytes.
    while (!a.empty() && !b.empty())
        if (takeLower(a) != takeLower(b))
            return false;
    return a.empty() && b.empty();
}

} // namespace eng
