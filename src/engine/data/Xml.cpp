/*
 * Parses XML with pugixml and hands out its elements as small handles whose errors name the path
 * and line. `XmlFile` keeps the source text beside the parsed document, because `place` counts
 * lines in it up to an offset. An `XmlPlace` points into that document and refers to its file, so
 * the `XmlFile` must outlive it. The parse functions at the top know only the text they are given
 * and throw when it doesn't fit.
 */
#include "engine/data/Xml.h"

#include "engine/base/Values.h"

#include <pugixml.hpp>

#include <algorithm>
#include <charconv>

namespace eng {

namespace {

bool holds(std::initializer_list<std::string_view> names, std::string_view name)
{
    return std::find(names.begin(), names.end(), name) != names.end();
}

/// The name of the element whose tag begins there, or ends one with "/".
std::string_view tagAt(std::string_view text, size_t at)
{
    // A closing tag keeps its slash in front, which `isEndOf` cuts off. If nothing ends the name,
    // the rest of the text is taken.
    return text.substr(at + 1, text.find_first_of(" \t\r\n>", at) - at - 1);
}

/// The ">" of a tag; its values may hold others.
size_t endOfTag(std::string_view text, size_t at)
{
    // At a quote the search jumps behind its partner, so a value such as "x>y" doesn't end the
    // tag. If the quote or the tag has no end, the result is the size of the text.
    at = text.find_first_of("\"'>", at);
    while (at != text.npos && text[at] != '>') {
        const size_t quote = text.find(text[at], at + 1);
        at = quote == text.npos ? quote : text.find_first_of("\"'>", quote + 1);
    }
    return std::min(at, text.size());
}

/// Whether that end belongs to that beginning: an end that begins a line stands right below.
bool isEndOf(std::string_view text, size_t end, size_t begin)
{
    // The distance to the last character that is no blank is the indentation plus one when that
    // character is a line break. For a beginning at the very start of the text it is npos, and the
    // unsigned subtraction wraps to the same count.
    const auto before = [text](size_t at) { return text.substr(0, at).find_last_not_of(' '); };
    const bool beginsLine = text[before(end)] == '\n';
    return tagAt(text, begin) == tagAt(text, end).substr(1)
        && (!beginsLine || end - before(end) == begin - before(begin));
}

/// Where the element begins that has no end; npos: there is none.
size_t findUnclosed(std::string_view text)
{
    std::vector<size_t> open;
    for (size_t at = text.find('<'); at < text.size(); at = text.find('<', at)) {
        const std::string_view tag = tagAt(text, at);
        const size_t end
            = tag.starts_with("!--") ? std::min(text.find("-->", at), text.size()) : endOfTag(text, at);
        if (tag.starts_with('/')) {
            // An end that doesn't fit the innermost open element stops the walk, and that element
            // is the one reported.
            if (open.empty() || !isEndOf(text, at, open.back()))
                break;
            open.pop_back();
        } else if (!tag.starts_with('!') && !tag.starts_with('?') && text[end - 1] != '/') {
            // Comments, declarations and elements that close themselves don't get here, as no end
            // follows for them.
            open.push_back(at);
        }
        // Goes on behind the tag or comment, so that a "<" inside it isn't taken for a new one.
        at = end;
    }
    return open.empty() ? text.npos : open.back();
}

} // namespace

std::vector<float> parseNumbers(std::string_view text)
{
    std::vector<float> numbers;
    const char* at = text.data();
    const char* const end = at + text.size();
    while (true) {
        at = std::find_if(at, end, [](char c) { return c != ' '; });
        if (at == end)
            return numbers;
        // The number is written straight into the new last element of the list.
        const auto [after, error] = std::from_chars(at, end, numbers.emplace_back());
        // A number must be followed by a blank or the end: "1 2x" is refused, not read as 1 and 2.
        // An empty text gives an empty list.
        if (error != std::errc() || (after != end && *after != ' '))
            throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" should be numbers");
        at = after;
    }
}

int64_t parseWhole(std::string_view text)
{
    int64_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [after, error] = std::from_chars(text.data(), end, number);
    // The whole text must be used up, so "12 " and an empty text are refused too.
    if (error != std::errc() || after != end)
        throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" should be a whole number");
    return number;
}

bool parseBool(std::string_view text)
{
    if (text != "true" && text != "false")
        throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" should be true or false");
    return text == "true";
}

Vec4 parseValue(std::string_view text)
{
    Vec4 value(0);
    if (text == "true" || text == "false") {
        value.x = parseBool(text) ? 1 : 0;
    } else if (text.find_first_of("0123456789-.") == 0) {
        // The first character chose this branch: a digit, "-" or "." means numbers, and what is
        // neither these nor a truth value is read as a colour. Components not given stay 0: "1 2"
        // becomes (1, 2, 0, 0).
        const std::vector<float> numbers = parseNumbers(text);
        if (numbers.size() > 4)
            throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" has more than four numbers");
        // Relies on the four components lying one behind the other from `x`.
        std::copy(numbers.begin(), numbers.end(), &value.x);
    } else {
        Colour colour;
        colour.setText(text);
        value = {colour.r, colour.g, colour.b, colour.a};
    }
    return value;
}

std::string_view XmlPlace::name() const
{
    // The view points into the document and lasts no longer than that.
    return pugi::xml_node(m_node).name();
}

bool XmlPlace::has(const char* attribute) const
{
    return !pugi::xml_node(m_node).attribute(attribute).empty();
}

std::string XmlPlace::text(const char* attribute) const
{
    // Empty for a missing attribute as well; `has` tells the two apart.
    return pugi::xml_node(m_node).attribute(attribute).value();
}

std::string XmlPlace::required(const char* name) const
{
    // An attribute that is there but empty counts as missing.
    if (text(name).empty())
        fail("<" + std::string(this->name()) + "> needs its " + name);
    return text(name);
}

float XmlPlace::number(const char* name, float absent) const
{
    // Reads through `value`, so "true" gives 1 and of several numbers the first counts. The
    // fallback is for a missing attribute, not for an empty one.
    return has(name) ? value(name).x : absent;
}

Vec4 XmlPlace::value(const char* name) const
{
    Vec4 value(0);
    attempt([&] { value = parseValue(required(name)); });
    return value;
}

std::vector<XmlPlace> XmlPlace::children(std::string_view name) const
{
    std::vector<XmlPlace> places;
    // Takes direct children only and passes over texts and comments; an empty name takes all
    // elements.
    for (const pugi::xml_node& child : pugi::xml_node(m_node).children())
        if (child.type() == pugi::node_element && (name.empty() || name == child.name()))
            places.emplace_back(m_file, child.internal_object());
    return places;
}

std::vector<std::pair<std::string_view, std::string_view>> XmlPlace::attributes() const
{
    std::vector<std::pair<std::string_view, std::string_view>> all;
    for (const pugi::xml_attribute& attribute : pugi::xml_node(m_node).attributes())
        all.emplace_back(attribute.name(), attribute.value());
    return all;
}

void XmlPlace::allow(std::initializer_list<std::string_view> attributes,
    std::initializer_list<std::string_view> elements) const
{
    // Checks this element and the names of its direct children; what lies deeper needs a call of
    // its own.
    for (const pugi::xml_attribute& attribute : pugi::xml_node(m_node).attributes())
        if (!holds(attributes, attribute.name()))
            fail("<" + std::string(name()) + "> has no attribute \"" + attribute.name() + "\"");
    // The child reports the failure, so that the message names its line and not the parent's.
    for (const XmlPlace& child : children())
        if (!holds(elements, child.name()))
            child.fail(
                "<" + std::string(child.name()) + "> doesn't belong into <" + std::string(name()) + ">");
}

void XmlPlace::fail(const std::string& reason) const
{
    throw Error(ErrorKind::InvalidData, m_file.place(pugi::xml_node(m_node).offset_debug()) + ": " + reason);
}

XmlFile::XmlFile(std::string path, std::string text)
    : m_path(std::move(path))
    , m_text(std::move(text))
    , m_document(std::make_unique<pugi::xml_document>())
{
    // pugixml parses a copy here, so `m_text` stays as it came and offsets fit it.
    const pugi::xml_parse_result result = m_document->load_buffer(m_text.data(), m_text.size());
    // pugixml reports the end tag that didn't match, which may be far below the cause. The search
    // looks for the element that lacks its end; if it finds none, pugixml's own message is used.
    const size_t unclosed
        = result.status == pugi::status_end_element_mismatch ? findUnclosed(m_text) : m_text.npos;
    if (unclosed != m_text.npos)
        throw Error(ErrorKind::InvalidData,
            place(static_cast<ptrdiff_t>(unclosed)) + ": <" + std::string(tagAt(m_text, unclosed))
                + "> isn't closed");
    if (!result)
        throw Error(ErrorKind::InvalidData, place(result.offset) + ": " + result.description());
}

// Defined where `pugi::xml_document` is complete, which its `unique_ptr` needs for deleting it.
XmlFile::~XmlFile() = default;

XmlPlace XmlFile::root() const
{
    return {*this, m_document->document_element().internal_object()};
}

XmlPlace XmlFile::root(const char* name) const
{
    const XmlPlace place = root();
    if (place.name() != name)
        place.fail("a <" + std::string(name) + "> belongs here");
    return place;
}

std::string XmlFile::place(ptrdiff_t offset) const
{
    const auto end = m_text.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(m_text.size()));
    return m_path + ":" + std::to_string(1 + std::count(m_text.begin(), end, '\n'));
}

} // namespace eng
