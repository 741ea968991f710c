#pragma once

#include <string_view>

namespace eng {

/// A piece of a pattern for dates or spans: a letter that stands `count` times, or text as it is (letter 0).
struct PatternPart {
    char letter = 0;
    int count = 0;
    std::string_view text{};
};

/// Takes the next piece off the pattern. Quotes and "\" make letters plain text, "%" stands before a single
/// letter. Throws "invalid data" for an open quote.
PatternPart takePatternPart(std::string_view& pattern, std::string_view letters);

} // namespace eng
