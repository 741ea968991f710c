#pragma once

#include "engine/text/TextLayout.h"

namespace eng {

/// What the tags around some characters ask for.
struct TextSpan {
    uint32_t firstCharacter = 0; // it holds until the next span begins
    float scale = 1; // of the style's size
    bool isBold = false;
    std::optional<Colour> colour;
};

/// A text without its tags. Reading the next one keeps the buffers.
class MarkedText {
public:
    /// Unknown and broken tags stay in the text as they are written; one that isn't ended holds up to the
    /// text's end. `size` is the style's.
    void read(std::string_view text, Markup markup, float size);
    bool hasOpenTags() const { return !m_open.empty(); } // at the text's end

    const std::vector<uint32_t>& characters() const { return m_characters; }
    const std::vector<TextSpan>& spans() const { return m_spans; } // at least one
    const std::vector<TextLink>& links() const { return m_links; }

private:
    enum class Tag { Bold, Size, Colour, Link };
    struct OpenTag {
        Tag tag;
        TextSpan before;
    };

    bool readTag(std::string_view tag, float size);
    bool begin(std::string_view name, std::string_view value, float size);
    bool end(std::string_view name);
    TextSpan& change();
    void endLink();

    std::vector<uint32_t> m_characters;
    std::vector<TextSpan> m_spans;
    std::vector<TextLink> m_links;
    std::vector<OpenTag> m_open;
    bool m_isInLink = false;
};

} // namespace eng
