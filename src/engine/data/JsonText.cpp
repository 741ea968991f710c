/*
 * Prints a Json tree as text, compact or indented. Json::toText makes a JsonPrinter for one run;
 * print() calls itself through printAll() for lists and objects, and every piece is appended to
 * the shared m_text. m_level counts the open brackets and sets the indentation. The root is kept
 * beside the current node so that a warning can tell the path of a number.
 */
#include "engine/base/Log.h"
#include "engine/data/Format.h"
#include "engine/data/Json.h"

#include <charconv>
#include <cmath>

namespace eng {

namespace {

class JsonPrinter {
public:
    JsonPrinter(const Json& root, JsonStyle style)
        : m_root(root)
        , m_isIndented(style == JsonStyle::Indented)
    {
    }

    std::string run()
    {
        print(m_root);
        // Moves the text out, so a printer is good for one run.
        return std::move(m_text);
    }

private:
    void print(const Json& json)
    {
        switch (json.kind()) {
        case Json::Kind::Null:
            m_text += "null";
            break;
        case Json::Kind::Bool:
            m_text += json.asBool() ? "true" : "false";
            break;
        case Json::Kind::Integer: {
            // The longest 64-bit integer, with its minus, takes 20 characters.
            char digits[24];
            m_text.append(digits, std::to_chars(digits, std::end(digits), json.asInteger()).ptr);
            break;
        }
        case Json::Kind::Float:
            printFloat(json);
            break;
        case Json::Kind::Text:
            printText(json.asText());
            break;
        case Json::Kind::List:
            printAll('[', json.items(), ']', [this](const Json& item) { print(item); });
            break;
        case Json::Kind::Object:
            printAll('{', json.members(), '}', [this](const Json::Member& member) {
                printText(member.name);
                m_text += m_isIndented ? ": " : ":";
                print(member.value);
            });
            break;
        case Json::Kind::Raw:
            // Goes out as it stands, neither escaped nor indented.
            m_text += json.rawText();
            break;
        }
    }

    // `parts` must hand out references to its own elements, since the first one is known by its
    // address and gets no comma.
    template <class Parts, class Print>
    void printAll(char start, const Parts& parts, char end, Print&& printPart)
    {
        m_text += start;
        ++m_level;
        for (const auto& part : parts) {
            if (&part != &parts.front())
                m_text += ',';
            breakLine();
            printPart(part);
        }
        // Lowered before the last break, so that the closing bracket lines up with the line that
        // opened it. Empty parts skip the break and give "[]" or "{}".
        --m_level;
        if (!parts.empty())
            breakLine();
        m_text += end;
    }

    void breakLine()
    {
        if (!m_isIndented)
            return;
        m_text += '\n';
        m_text.append(2 * m_level, ' ');
    }

    void printFloat(const Json& json)
    {
        const double number = json.asFloat();
        // JSON has no way to write infinity or NaN.
        if (!std::isfinite(number)) {
            logError("a number that isn't finite is written as 0: " + m_root.pathOf(json));
            m_text += '0';
            return;
        }
        const std::string digits = shortest(number);
        m_text += digits;
        if (digits.find_first_of(".eE") == std::string::npos)
            m_text += ".0"; // so that it stays a float when it is read again
    }

    // Copies plain runs whole, `start` being the first character not yet copied. In ab"c the quote
    // at 2 appends ab, sets `start` to 3 and is escaped; c follows after the loop.
    void printText(std::string_view text)
    {
        m_text += '"';
        size_t start = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            const char c = text[i];
            // Without the cast, bytes of UTF-8 from 0x80 up would be negative where char is
            // signed, and be escaped as control characters.
            if (static_cast<unsigned char>(c) >= ' ' && c != '"' && c != '\\')
                continue;
            m_text += text.substr(start, i - start);
            start = i + 1;
            printEscaped(c);
        }
        m_text += text.substr(start);
        m_text += '"';
    }

    void printEscaped(char c)
    {
        static constexpr std::string_view Meanings = "\"\\\b\f\n\r\t", Letters = "\"\\bfnrt";
        static constexpr char Digits[] = "0123456789abcdef";
        m_text += '\\';
        if (const size_t index = Meanings.find(c); index != std::string_view::npos) {
            m_text += Letters[index];
            return;
        }
        m_text += "u00";
        m_text += Digits[c >> 4];
        m_text += Digits[c & 15];
    }

    const Json& m_root;
    bool m_isIndented;
    size_t m_level = 0;
    std::string m_text;
};

} // namespace

std::string Json::toText(JsonStyle style) const
{
    return JsonPrinter(*this, style).run();
}

} // namespace eng
