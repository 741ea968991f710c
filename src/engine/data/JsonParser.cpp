/*
 * Turns JSON text into a tree of Json values in one pass, by recursive descent. parseAll hands the
 * root to parseValue, which looks at one character and lets parseObject, parseList, parseText or
 * parseNumber fill the value in place; the first two call parseValue again for what they hold.
 * They share m_next, which moves back only to undo a half-read pair of escapes, and m_line, which
 * skipBlanks counts. The first slip throws through fail and ends the parse. Writer::Person adds
 * checks for repeated names and for the encoding.
 */
#include "engine/base/Error.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <charconv>

namespace eng {

/// Our own, since values remember their lines, and since 1,500 files are read while the player waits.
class JsonParser {
public:
    enum class Writer { Program, Person }; // whose slips are told

    JsonParser(std::string_view text, std::string_view source, Writer writer)
        : m_next(text.data())
        , m_end(text.data() + text.size())
        , m_source(source)
        , m_writer(writer)
    {
        // A byte order mark is no blank for skipBlanks, so parseValue would take it for a broken
        // number.
        if (text.starts_with("\xEF\xBB\xBF"))
            m_next += 3;
    }

    Json parseAll()
    {
        Json json;
        skipBlanks();
        if (m_next == m_end)
            fail("there is nothing in it");
        parseValue(json);
        skipBlanks();
        if (m_next != m_end)
            fail("something follows the end");
        return json;
    }

private:
    static constexpr int DeepestLevel = 200; // hostile files must not use up the stack

    [[noreturn]] void fail(const std::string& message) const
    {
        const std::string line = std::to_string(m_line);
        throw Error(ErrorKind::InvalidData,
            (m_source.empty() ? "line " + line : std::string(m_source) + ":" + line) + ": " + message
                + findCause());
    }

    /// What people write there who don't know these files.
    const char* findCause() const
    {
        // Looks only at what stands at m_next, so a caller of fail gets a fitting hint only with
        // m_next on the offending character, not behind it.
        const std::string_view rest(m_next, m_end);
        if (rest.starts_with("//") || rest.starts_with("/*") || rest.starts_with('#'))
            return ". Comments aren't possible here";
        for (const char* quote :
            {"\xE2\x80\x9C", "\xE2\x80\x9D", "\xE2\x80\x9E", "\xE2\x80\x98", "\xE2\x80\x99"})
            if (rest.starts_with(quote))
                return ". Write straight quotes: \"";
        return rest.starts_with('\'') ? ". Write double quotes: \"" : "";
    }

    void skipBlanks()
    {
        // Line breaks count only here. That is enough, because parseText stops at a bare line
        // break and no other step moves over one.
        for (; m_next != m_end; ++m_next) {
            if (*m_next == '\n')
                ++m_line;
            else if (*m_next != ' ' && *m_next != '\t' && *m_next != '\r')
                return;
        }
    }

    // The null character at the end matches no digit and nothing that `take` is asked for, so
    // callers need no check of their own.
    char peek() const { return m_next == m_end ? '\0' : *m_next; }

    bool take(char wanted)
    {
        if (peek() != wanted)
            return false;
        ++m_next;
        return true;
    }

    void require(char wanted)
    {
        if (!take(wanted))
            fail(std::string("no '") + wanted + "' where one belongs");
    }

    void parseValue(Json& json)
    {
        // Set before anything is read, so a list or object bears the line of its opening bracket.
        json.m_line = m_line;
        switch (peek()) {
        case '{':
            return parseObject(json.m_value.emplace<Json::Object>());
        case '[':
            return parseList(json.m_value.emplace<Json::List>());
        case '"':
            return parseText(json.m_value.emplace<std::string>());
        case 't':
            requireWord("true");
            json.m_value = true;
            return;
        case 'f':
            requireWord("false");
            json.m_value = false;
            return;
        case 'n':
            // Nothing to store: each Json passed in is new and so null already.
            return requireWord("null");
        default:
            parseNumber(json);
        }
    }

    void requireWord(std::string_view word)
    {
        if (!std::string_view(m_next, m_end).starts_with(word))
            fail("an unknown word");
        m_next += word.size();
    }

    void enter()
    {
        // Steps over the bracket, which parseValue has only looked at. Level 201 is one too many;
        // parseObject and parseList lower m_level again when they are done.
        ++m_next;
        if (++m_level > DeepestLevel)
            fail("too many levels");
        skipBlanks();
    }

    /// Behind an entry: whether another one follows.
    bool goesOn(char end)
    {
        const int line = m_line;
        skipBlanks();
        if (take(','))
            return true;
        if (take(end))
            return false;
        m_line = line; // there it was forgotten
        fail(std::string("no ',' or '") + end + "' behind that");
    }

    void parseObject(Json::Object& members)
    {
        enter();
        // An empty object ends here. Behind a comma the loop wants another name, so {"a":1,} is
        // refused.
        if (!take('}')) {
            do {
                skipBlanks();
                if (peek() != '"')
                    fail("no name where one belongs");
                // The reference holds while the value is read: nested calls fill member.value and
                // don't add to `members`.
                Json::Member& member = members.emplace_back();
                parseText(member.name);
                if (m_writer == Writer::Person)
                    refuseRepeat(members);
                skipBlanks();
                require(':');
                skipBlanks();
                parseValue(member.value);
            } while (goesOn('}'));
        }
        --m_level;
    }

    void refuseRepeat(const Json::Object& members) const
    {
        const std::string& last = members.back().name;
        for (size_t i = 0; i + 1 < members.size(); ++i)
            if (members[i].name == last)
                fail("\"" + last + "\" stands there already, in line "
                    + std::to_string(members[i].value.m_line));
    }

    void parseList(Json::List& items)
    {
        enter();
        if (!take(']')) {
            do {
                skipBlanks();
                parseValue(items.emplace_back());
            } while (goesOn(']'));
        }
        --m_level;
    }

    void parseText(std::string& text)
    {
        ++m_next;
        while (true) {
            const char* start = m_next;
            while (m_next != m_end && *m_next != '"' && *m_next != '\\'
                && static_cast<unsigned char>(*m_next) >= ' ')
                ++m_next;
            text.append(start, m_next);
            if (take('"'))
                return m_writer == Writer::Person ? refuseOtherLetters(text) : void();
            if (!take('\\'))
                fail("a text without an end"); // control characters stand escaped
            parseEscape(text);
        }
    }

    /// A program that saves in another encoding would show players other letters.
    void refuseOtherLetters(std::string_view text) const
    {
        if (std::ranges::none_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0x80; }))
            return;
        while (!text.empty())
            if (takeCharacter(text) == 0xFFFD)
                fail("letters that aren't UTF-8: save the file with this encoding");
    }

    void parseEscape(std::string& text)
    {
        static constexpr std::string_view Letters = "\"\\/bfnrt", Meanings = "\"\\/\b\f\n\r\t";
        const char letter = peek();
        if (letter == 'u') {
            ++m_next;
            return appendUtf8(text, parseUnicode());
        }
        const size_t index = Letters.find(letter);
        if (letter == '\0' || index == std::string_view::npos)
            fail("an unknown escape");
        text += Meanings[index];
        ++m_next;
    }

    uint32_t parseUnit()
    {
        uint32_t unit = 0;
        // from_chars stops at the first character that is no digit, so "12G4" ends after two and
        // is refused.
        if (m_end - m_next < 4 || std::from_chars(m_next, m_next + 4, unit, 16).ptr != m_next + 4)
            fail("an escape without four hexadecimal digits");
        m_next += 4;
        return unit;
    }

    char32_t parseUnicode()
    {
        static constexpr char32_t Unknown = 0xFFFD;
        const uint32_t unit = parseUnit();
        if (unit < 0xD800 || unit > 0xDFFF)
            return unit;
        if (unit > 0xDBFF || !std::string_view(m_next, m_end).starts_with("\\u"))
            return Unknown;
        const char* second = m_next;
        m_next += 2;
        const uint32_t low = parseUnit();
        if (low >= 0xDC00 && low <= 0xDFFF)
            return 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
        m_next = second; // a character of its own
        return Unknown;
    }

    void skipDigits()
    {
        if (peek() < '0' || peek() > '9')
            fail(m_next == m_end ? "the end comes too early" : "no value where one belongs");
        while (peek() >= '0' && peek() <= '9')
            ++m_next;
    }

    void parseNumber(Json& json)
    {
        const char* start = m_next;
        take('-');
        const bool startsWithZero = peek() == '0';
        // Behind the minus, so that -07 is refused as 07 is, while 0 and 0.5 pass.
        const char* digits = m_next;
        skipDigits();
        if (startsWithZero && m_next - digits > 1)
            fail("a number with a leading zero");
        bool isWhole = true;
        if (take('.')) {
            isWhole = false;
            skipDigits();
        }
        if (take('e') || take('E')) {
            isWhole = false;
            if (!take('-'))
                take('+');
            skipDigits();
        }
        // A whole number that doesn't fit falls through and becomes a double: 9223372036854775808
        // is one above the largest int64_t.
        if (isWhole) {
            int64_t whole = 0;
            if (std::from_chars(start, m_next, whole).ec == std::errc()) {
                json.m_value = whole;
                return;
            }
        }
        // from_chars leaves `number` alone when the result is out of range, so 1e-400 stays 0
        // while 1e400 fails.
        double number = 0;
        if (std::from_chars(start, m_next, number).ec != std::errc()
            && std::string_view(start, m_next).find("e-") == std::string_view::npos
            && std::string_view(start, m_next).find("E-") == std::string_view::npos)
            fail("a number that is too large");
        json.m_value = number;
    }

    // Reading stops at m_end, so the text needs no null behind it. Text and source are only viewed
    // and must outlive the parser; the finished Json holds copies.
    const char* m_next;
    const char* m_end;
    std::string_view m_source;
    Writer m_writer;
    int m_line = 1;
    int m_level = 0;
};

Json Json::parse(std::string_view text, std::string_view source)
{
    return JsonParser(text, source, JsonParser::Writer::Program).parseAll();
}

Json Json::parseAuthored(std::string_view text, std::string_view source)
{
    return JsonParser(text, source, JsonParser::Writer::Person).parseAll();
}

} // namespace eng
