/*
 * Takes one piece off the front of a pattern, chosen by its first character. The pattern must not
 * be empty, as that character is read unchecked.
 */
#include "engine/data/DatePattern.h"

#include "engine/base/Error.h"

namespace eng {

PatternPart takePatternPart(std::string_view& pattern, std::string_view letters)
{
    // The text is a view into the caller's pattern, so it holds only as long as that string does.
    const auto takeText = [&](size_t start, size_t length, size_t end) {
        const std::string_view text = pattern.substr(start, length);
        pattern.remove_prefix(end);
        return PatternPart{.text = text};
    };
    const char first = pattern.front();
    if (first == '%' && pattern.size() > 1) {
        pattern.remove_prefix(1);
        return takePatternPart(pattern, letters);
    }
    if (first == '\\' && pattern.size() > 1)
        return takeText(1, 1, 2);
    if (first == '\'' || first == '"') {
        const size_t end = pattern.find(first, 1);
        if (end == std::string_view::npos)
            throw Error(ErrorKind::InvalidData, "a quote without an end in a pattern");
        return takeText(1, end - 1, end + 1);
    }
    if (letters.find(first) == std::string_view::npos)
        return takeText(0, 1, 1);
    // "yyyy-MM" gives "y" four times and leaves "-MM". A run up to the end finds nothing else,
    // hence the minimum.
    const size_t count = std::min(pattern.find_first_not_of(first), pattern.size());
    pattern.remove_prefix(count);
    return {.letter = first, .count = static_cast<int>(count)};
}

} // namespace eng
