/*
 * Splits a text with tags into plain characters, spans of equal style, and links. read goes
 * through the text once and hands what stands between angle brackets to readTag, which calls begin
 * or end; these alter the style through change and keep a list of open tags with the style from
 * before each. Positions count the characters kept so far, not the bytes of the input, so tags and
 * dropped carriage returns don't shift them.
 */
#include "engine/text/MarkedText.h"

#include "engine/data/Text.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace eng {

namespace {

std::optional<Colour> parseColour(std::string_view text)
{
    static constexpr std::pair<std::string_view, Colour> Names[] = {
        {"black", {0, 0, 0, 1}},
        {"blue", {0, 0, 1, 1}},
        {"green", {0, 0.5f, 0, 1}},
        {"orange", {1, 0.5f, 0, 1}},
        {"purple", {0.63f, 0.13f, 0.94f, 1}},
        {"red", {1, 0, 0, 1}},
        {"white", {1, 1, 1, 1}},
        {"yellow", {1, 0.92f, 0.02f, 1}},
    };
    for (const auto& [name, colour] : Names) {
        if (name == text)
            return colour;
    }
    return Colour::parse(text);
}

/// "40" in canvas units or "80%" of the style's size; answers the factor to that size. Texts from outside may
/// ask for anything, so it is kept within reason.
std::optional<float> parseSize(std::string_view text, float size)
{
    float number = 0;
    // from_chars stops at the first character that isn't part of the number, and what is left is
    // the unit. With a style size of 20, "40" gives 2, "80%" gives 0.8, and "5000%" would give 50
    // and is held at 10.
    const auto [rest, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (failure != std::errc() || !std::isfinite(number) || number <= 0)
        return {};
    const std::string_view unit(rest, static_cast<size_t>(text.data() + text.size() - rest));
    if (unit != "%" && !unit.empty())
        return {};
    constexpr float Smallest = 0.1f, Largest = 10;
    return std::clamp(unit.empty() ? number / size : number / 100, Smallest, Largest);
}

} // namespace

void MarkedText::read(std::string_view text, Markup markup, float size)
{
    m_characters.clear();
    m_links.clear();
    m_open.clear();
    // The first span begins at 0 with the defaults, so back() is valid from here on.
    m_spans.assign(1, {});
    while (!text.empty()) {
        if (markup == Markup::Tags && text.front() == '<') {
            const size_t end = text.find('>');
            // A refused tag has changed nothing; its opening bracket is then taken as a plain
            // character and reading goes on right behind it.
            if (end != text.npos && readTag(text.substr(1, end - 1), size)) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        const uint32_t character = takeCharacter(text);
        if (character != '\r')
            m_characters.push_back(character == '\t' ? ' ' : character);
    }
    // A link that is still open gets its length here, and m_isInLink is reset for the next text.
    endLink();
}

bool MarkedText::readTag(std::string_view tag, float size)
{
    if (tag.starts_with('/'))
        return end(tag.substr(1));
    const size_t sign = tag.find('=');
    if (sign == tag.npos)
        return begin(tag, {}, size);
    std::string_view value = tag.substr(sign + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    // An equals sign with nothing after it is refused here, so an empty value in begin means a tag
    // without one.
    return !value.empty() && begin(tag.substr(0, sign), value, size);
}

bool MarkedText::begin(std::string_view name, std::string_view value, float size)
{
    // Copied, since change may add a span or alter this one.
    const TextSpan before = m_spans.back();
    if (name == "b" && value.empty()) {
        change().isBold = true;
        m_open.push_back({Tag::Bold, before});
        return true;
    }
    if (name == "size") {
        const std::optional<float> scale = parseSize(value, size);
        if (scale) {
            change().scale = *scale;
            m_open.push_back({Tag::Size, before});
        }
        return scale.has_value();
    }
    if (name == "color") {
        const std::optional<Colour> colour = parseColour(value);
        if (colour) {
            change().colour = colour;
            m_open.push_back({Tag::Colour, before});
        }
        return colour.has_value();
    }
    if (name == "link" && !value.empty()) {
        // Links don't nest: a new one ends the one before.
        endLink();
        m_links.push_back({std::string(value), static_cast<uint32_t>(m_characters.size()), 0});
        m_isInLink = true;
        m_open.push_back({Tag::Link, before});
        return true;
    }
    return false;
}

bool MarkedText::end(std::string_view name)
{
    static constexpr std::pair<std::string_view, Tag> Names[]
        = {{"b", Tag::Bold}, {"size", Tag::Size}, {"color", Tag::Colour}, {"link", Tag::Link}};
    const auto named
        = std::find_if(std::begin(Names), std::end(Names), [&](auto& one) { return one.first == name; });
    if (named == std::end(Names))
        return false;
    // Searches from the back, so the innermost open tag of that kind is the one that ends.
    const auto opened = std::find_if(
        m_open.rbegin(), m_open.rend(), [&](const OpenTag& open) { return open.tag == named->second; });
    if (opened == m_open.rend())
        return false;
    const TextSpan before = opened->before;
    // next and base together give the forward iterator to the very element found. Only that one is
    // erased, so tags may cross.
    m_open.erase(std::next(opened).base());
    // Only the ended tag's own property goes back. When size opens inside b and b ends first, the
    // size stays until its own end.
    switch (named->second) {
    case Tag::Bold:
        change().isBold = before.isBold;
        break;
    case Tag::Size:
        change().scale = before.scale;
        break;
    case Tag::Colour:
        change().colour = before.colour;
        break;
    case Tag::Link:
        endLink();
        break;
    }
    return true;
}

TextSpan& MarkedText::change()
{
    const auto next = static_cast<uint32_t>(m_characters.size());
    // Tags with no character between them edit the same span. After "ab", a new span begins at 2
    // as a copy of the last, so the other properties carry on.
    if (m_spans.back().firstCharacter != next) {
        m_spans.push_back(m_spans.back());
        m_spans.back().firstCharacter = next;
    }
    return m_spans.back();
}

void MarkedText::endLink()
{
    // Does nothing outside a link, so the end tag of an outer link that an inner one has already
    // ended leaves the inner one's length alone.
    if (std::exchange(m_isInLink, false))
        m_links.back().characterCount
            = static_cast<uint32_t>(m_characters.size()) - m_links.back().firstCharacter;
}

} // namespace eng
