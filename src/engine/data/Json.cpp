/*
 * Makes, reads and changes JSON values held in one variant, whose index gives the kind. The
 * getters ask for one alternative and go through throwWrongKind on a mismatch, which throws a
 * JsonError with the value's line; the changing overloads borrow the const ones and cast. Lists
 * and objects are plain vectors, so access by name is a linear search, and a reference to a child
 * holds only until its vector grows or loses something.
 */
#include "engine/data/Json.h"

#include "engine/data/Format.h"
#include "engine/data/JsonError.h"
#include "engine/data/Text.h"

#include <charconv>
#include <cmath>
#include <utility>

namespace eng {

namespace {

bool matches(std::string_view a, std::string_view b, NameMatch match)
{
    return match == NameMatch::Exact ? a == b : equalIgnoringAsciiCase(a, b);
}

// Searches depth first for the very object, by address and not by equal content. `path` grows on
// the way down and is cut back to `length` after each miss, so a hit leaves just the steps that
// lead to it. Texts, numbers and raw text have size 0 and end the descent.
bool findPath(const Json& place, const Json& wanted, std::string& path)
{
    if (&place == &wanted)
        return true;
    const size_t length = path.size();
    for (size_t i = 0; i < place.size(); ++i) {
        if (place.isList()) {
            path += '[' + std::to_string(i) + ']';
            if (findPath(place.at(i), wanted, path))
                return true;
        } else {
            const Json::Member& member = place.members()[i];
            path += (length > 0 ? "." : "") + member.name;
            if (findPath(member.value, wanted, path))
                return true;
        }
        path.resize(length);
    }
    return false;
}

} // namespace

Json::Json() = default;

Json::Json(std::nullptr_t) { }

Json::Json(double value)
    : m_value(value)
{
}

Json::Json(float value)
    : m_value(0.0)
{
    // Reading the short text back gives the double nearest to it; a plain cast of 0.1f would give
    // about 0.10000000149. The 0.0 above makes m_value hold a double for from_chars to write into.
    const std::string text = shortest(value);
    if (std::isfinite(value))
        std::from_chars(text.data(), text.data() + text.size(), std::get<double>(m_value));
    else
        m_value = static_cast<double>(value);
}

Json::Json(std::string value)
    : m_value(std::move(value))
{
}

Json::Json(std::string_view value)
    : m_value(std::string(value))
{
}

Json::Json(const char* value)
    : m_value(std::string(value))
{
}

Json Json::list(std::initializer_list<Json> items)
{
    Json json;
    json.m_value = List(items);
    return json;
}

Json Json::object(std::initializer_list<Member> members)
{
    Json json;
    json.m_value = Object(members);
    return json;
}

Json Json::raw(std::string text)
{
    Json json;
    json.m_value = RawText{std::move(text)};
    return json;
}

const char* Json::kindName() const
{
    // Must keep the order of the alternatives of m_value, and so of Kind, because the index picks
    // the name.
    static constexpr const char* Names[] = {"nothing", "a truth value", "a whole number", "a fraction",
        "a text", "a list", "an object", "raw text"};
    return Names[m_value.index()];
}

void Json::throwWrongKind(const char* wanted) const
{
    throw JsonError(m_line, std::string(kindName()) + " where " + wanted + " belongs");
}

bool Json::asBool() const
{
    if (const bool* value = std::get_if<bool>(&m_value))
        return *value;
    throwWrongKind("a truth value");
}

int64_t Json::asInteger() const
{
    if (const int64_t* value = std::get_if<int64_t>(&m_value))
        return *value;
    const double* value = std::get_if<double>(&m_value);
    // 3.0 gives 3, while 3.5 throws. NaN fails the equality and infinity the limit, beyond which
    // the cast would be undefined.
    if (value && std::trunc(*value) == *value && std::abs(*value) < 0x1p63)
        return static_cast<int64_t>(*value);
    throwWrongKind("a whole number");
}

double Json::asFloat() const
{
    if (const double* value = std::get_if<double>(&m_value))
        return *value;
    if (const int64_t* value = std::get_if<int64_t>(&m_value))
        return static_cast<double>(*value);
    throwWrongKind("a number");
}

const std::string& Json::asText() const
{
    if (const std::string* value = std::get_if<std::string>(&m_value))
        return *value;
    throwWrongKind("a text");
}

const std::string& Json::rawText() const
{
    if (const RawText* value = std::get_if<RawText>(&m_value))
        return value->text;
    throwWrongKind("raw text");
}

const Json::List& Json::items() const
{
    if (const List* value = std::get_if<List>(&m_value))
        return *value;
    throwWrongKind("a list");
}

Json::List& Json::items()
{
    return const_cast<List&>(std::as_const(*this).items());
}

const Json::Object& Json::members() const
{
    if (const Object* value = std::get_if<Object>(&m_value))
        return *value;
    throwWrongKind("an object");
}

Json::Object& Json::members()
{
    return const_cast<Object&>(std::as_const(*this).members());
}

size_t Json::size() const
{
    if (isList())
        return items().size();
    return isObject() ? members().size() : 0;
}

const Json& Json::at(size_t index) const
{
    if (index < items().size())
        return items()[index];
    throw Error(ErrorKind::Argument, "item " + std::to_string(index) + " of " + std::to_string(size()));
}

Json& Json::add(Json item)
{
    // Only a null is turned into a list; for other kinds items() throws below.
    if (isNull())
        m_value = List();
    return items().emplace_back(std::move(item));
}

const Json* Json::find(std::string_view name, NameMatch match) const
{
    if (!isObject())
        return nullptr;
    const Object& object = members();
    // From the back, so the last of equal names wins. When case is ignored, a later match wins
    // even over an earlier one in the exact spelling.
    for (auto member = object.rbegin(); member != object.rend(); ++member)
        if (matches(member->name, name, match))
            return &member->value;
    return nullptr;
}

Json* Json::find(std::string_view name, NameMatch match)
{
    return const_cast<Json*>(std::as_const(*this).find(name, match));
}

const Json& Json::operator[](std::string_view name) const
{
    // One null shared by all misses. Chains such as a["b"]["c"] work through it, as find() on a
    // null gives none.
    static const Json missing;
    const Json* value = find(name);
    return value ? *value : missing;
}

Json& Json::operator[](std::string_view name)
{
    if (isNull())
        m_value = Object();
    if (Json* value = find(name))
        return *value;
    // For a value that is neither null nor an object, members() throws here.
    return members().emplace_back(Member{std::string(name), {}}).value;
}

bool Json::remove(std::string_view name)
{
    // Takes out every member of that name; otherwise an earlier one would come to light in find().
    return isObject()
        && std::erase_if(members(), [&](const Member& member) { return member.name == name; }) > 0;
}

std::string Json::pathOf(const Json& inside) const
{
    std::string path;
    findPath(*this, inside, path);
    return path;
}

bool Json::operator==(const Json& other) const
{
    // Values of different kinds have different indices and are unequal. Lists compare item by item
    // and come back here for each; m_line takes no part.
    if (!isObject() || !other.isObject())
        return m_value == other.m_value;
    const Object &a = members(), &b = other.members();
    if (a.size() != b.size())
        return false;
    for (size_t i = 0; i < a.size(); ++i) {
        // Mostly both have one order, which saves the search.
        const Json* twin = a[i].name == b[i].name ? &b[i].value : other.find(a[i].name);
        if (!twin || a[i].value != *twin)
            return false;
    }
    return true;
}

} // namespace eng
