#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace eng {

enum class JsonStyle { Compact, Indented };
enum class NameMatch { Exact, IgnoreCase };

/// Any JSON value with all that is in it: copies are deep. Members keep their order, whole numbers and floats
/// stay apart, dates stay text. Of equal names in one object the last one counts.
class Json {
public:
    struct Member;
    using List = std::vector<Json>;
    using Object = std::vector<Member>;
    enum class Kind { Null, Bool, Integer, Float, Text, List, Object, Raw };

    Json();
    Json(std::nullptr_t);
    template <std::integral Number> Json(Number value);
    Json(double value);
    Json(float value); // the double with the same short text: 0.1f becomes 0.1
    Json(std::string value);
    Json(std::string_view value);
    Json(const char* value);
    static Json list(std::initializer_list<Json> items = {});
    static Json object(std::initializer_list<Member> members = {});
    /// Text that is written as it stands; it must be valid JSON by itself.
    static Json raw(std::string text);

    /// `source` names the file in errors, which also tell the line.
    static Json parse(std::string_view text, std::string_view source = {});
    /// The same for what people have written: a name that stands twice in one object is a mistake there.
    static Json parseAuthored(std::string_view text, std::string_view source);
    std::string toText(JsonStyle style = JsonStyle::Compact) const;

    Kind kind() const { return static_cast<Kind>(m_value.index()); }
    bool isNull() const { return kind() == Kind::Null; }
    bool isNumber() const { return kind() == Kind::Integer || kind() == Kind::Float; }
    bool isText() const { return kind() == Kind::Text; }
    bool isList() const { return kind() == Kind::List; }
    bool isObject() const { return kind() == Kind::Object; }
    const char* kindName() const; // as messages say it: "a text"
    int line() const { return m_line; } // where it stood in its file; 0 for one made by code

    // The value; these throw when it is of another kind.
    bool asBool() const;
    int64_t asInteger() const; // also a float without a fraction
    double asFloat() const; // also a whole number
    const std::string& asText() const;
    const std::string& rawText() const;
    const List& items() const;
    List& items();
    const Object& members() const;
    Object& members();

    size_t size() const; // of a list or an object; 0 for others
    const Json& at(size_t index) const; // of a list
    Json& add(Json item); // a null becomes a list

    /// None when it is missing.
    const Json* find(std::string_view name, NameMatch match = NameMatch::Exact) const;
    Json* find(std::string_view name, NameMatch match = NameMatch::Exact);
    const Json& operator[](std::string_view name) const; // a null when it is missing
    Json& operator[](std::string_view name); // makes it; a null becomes an object
    void operator[](std::integral auto index) const = delete; // 0 would pass for a name: use at()
    bool remove(std::string_view name);

    /// Where a value inside this one stands: "Waves[2].Amount". Empty for this one and for strangers.
    std::string pathOf(const Json& inside) const;

    /// Whatever the order of members and the lines; 1 and 1.0 differ.
    bool operator==(const Json& other) const;

private:
    friend class JsonParser;
    struct RawText {
        std::string text;
        bool operator==(const RawText&) const = default;
    };
    [[noreturn]] void throwWrongKind(const char* wanted) const;

    std::variant<std::monostate, bool, int64_t, double, std::string, List, Object, RawText> m_value;
    int m_line = 0;
};

struct Json::Member {
    std::string name;
    Json value;
    bool operator==(const Member&) const = default;
};

template <std::integral Number> Json::Json(Number value)
{
    if constexpr (std::same_as<Number, bool>)
        m_value = value;
    else
        m_value = static_cast<int64_t>(value);
}

} // namespace eng
