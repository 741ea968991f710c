/*
 * Fills objects from a Json tree, guided by type descriptions, and makes new ones where the tree
 * calls for them. Control enters through fromJson or makeFromJson, then the two read methods call
 * each other down the tree, with readPlain picking the way for a value's kind. JsonPath::Step
 * objects keep m_path in step with that descent, so that an error can tell its place. Errors
 * become PlacedError and rise to the nearest attempt, which notes the problem and lets the
 * neighbours be read, or, without a problem list, lets the error end the whole read.
 */
#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/data/JsonConverter.h"
#include "engine/data/JsonError.h"
#include "engine/data/Text.h"

namespace eng {

namespace {

// JsonWriter spells "$type" out for itself, so a change here needs the same change there.
constexpr std::string_view ClassMember = "$type", ListMember = "$values";

/// An error whose message names the place already.
struct PlacedError final : Error {
    PlacedError(std::string path, const std::string& message)
        : Error(ErrorKind::InvalidData, message)
        , path(std::move(path))
    {
    }
    // Kept apart from the message because attempt() puts both into the problem list.
    std::string path;
};

/// "Corvane.Castle.Wall, Game" is Wall. Type arguments in brackets stay as they are.
std::string_view bareName(std::string_view name)
{
    // Type arguments can have commas of their own, so the module's comma is sought behind the last
    // closing bracket. "A.List<B.C, M>, Game" loses ", Game", then only "A.List" is searched for a
    // separator, which leaves "List<B.C, M>".
    const size_t arguments = std::min(name.find_first_of("[<"), name.size());
    const size_t module = name.find(',', arguments == name.size() ? 0 : name.find_last_of("]>"));
    name = name.substr(0, module);
    const size_t separator = name.substr(0, std::min(arguments, name.size())).find_last_of(".:+");
    return separator == std::string_view::npos ? name : name.substr(separator + 1);
}

// An exact name wins over one that differs in case; among the latter the first one visited counts.
// On success `part` is the piece of the object that Field::in needs.
const Field* findField(const Type& type, std::string_view name, NameMatch match, void*& part)
{
    void* start = part;
    if (const Field* field = type.find(name, part))
        return field;
    // The exact search may have moved `part`, so the second search starts from the object again.
    part = start;
    if (match == NameMatch::Exact)
        return nullptr;
    const Field* found = nullptr;
    type.forEachField(start, [&](const Field& field, void* fieldPart) {
        if (found || !equalIgnoringAsciiCase(field.name, name))
            return;
        found = &field;
        part = fieldPart;
    });
    return found;
}

} // namespace

std::string JsonReader::placed(const Json& json, std::string_view message) const
{
    std::string text(m_options.source);
    if (json.line() > 0)
        text += (text.empty() ? "line " : ":") + std::to_string(json.line());
    for (const std::string_view part : {std::string_view(m_path.text()), message}) {
        if (!text.empty() && !part.empty())
            text += ": ";
        text += part;
    }
    return text;
}

void JsonReader::fail(const Json& json, std::string_view message) const
{
    throw PlacedError(m_path.text(), placed(json, message));
}

// Returns false only when a problem was noted. It catches nothing but PlacedError, so whatever may
// fail inside a call has to be turned into one first, as read() and insertKey() do.
template <class Call> bool JsonReader::attempt(Call&& call)
{
    if (!m_options.problems) {
        call();
        return true;
    }
    try {
        call();
        return true;
    } catch (const PlacedError& error) {
        m_options.problems->push_back({error.path, error.what()});
        return false;
    }
}

// `other` is the answer when the data names no class. A name that can't be resolved fails with the
// place of this object.
const Type& JsonReader::classOf(const Json& json, const Type& base, const Type& other) const
{
    const Json* name = json.find(ClassMember);
    if (!name)
        return other;
    if (!name->isText())
        fail(json, "a class name must be a text");
    try {
        return Type::require(bareName(name->asText()), base);
    } catch (const Error& error) {
        fail(json, error.what());
    }
}

// Members without a field are passed over, and fields without a member keep what they had. With a
// problem list a bad value costs only its own field: the loop goes on, and the hook still runs at
// the end.
void JsonReader::read(const Json& json, const Type& type, void* object)
{
    if (!json.isObject())
        fail(json, std::string(json.kindName()) + " where an object belongs");
    for (const auto& [name, value] : json.members()) {
        void* part = object;
        const Field* field = findField(type, name, m_options.names, part);
        if (!field || (m_options.savedOnly && hasFlag(field->flags, FieldFlags::NotSaved)))
            continue;
        const JsonPath::Step step(m_path, field->name);
        attempt([&] { read(value, field->type(), field->in(part), field); });
    }
    if (type.afterReading)
        runHook(json, type, object);
}

// A failing hook doesn't throw from here, even without a problem list; then its message goes to
// the log instead.
void JsonReader::runHook(const Json& json, const Type& type, void* object)
{
    try {
        type.afterReading(object);
    } catch (const std::exception& error) {
        // The object stays: what it read is still worth having.
        const std::string message = placed(json, type.name + " refused its data: " + error.what());
        if (m_options.problems)
            m_options.problems->push_back({m_path.text(), message});
        else
            logError(message);
    }
}

// The first converter that takes the value wins, so their order in the options matters. Any
// standard exception leaves here as a PlacedError, which attempt() relies on.
void JsonReader::read(const Json& json, const ValueType& type, void* value, const Field* field)
{
    try {
        for (const JsonConverter* converter : m_options.converters)
            if (converter->takes(type, field))
                return converter->read(json, type, value, *this);
        readPlain(json, type, value);
    } catch (const PlacedError&) {
        // Already placed by a deeper value. The handlers below would add a second, less exact
        // place to the message.
        throw;
    } catch (const JsonError& error) {
        fail(json, error.reason());
    } catch (const std::exception& error) {
        fail(json, error.what());
    }
}

void JsonReader::readPlain(const Json& json, const ValueType& type, void* value)
{
    switch (type.kind) {
    case ValueType::Kind::Bool:
        *static_cast<bool*>(value) = json.asBool();
        break;
    case ValueType::Kind::Enumeration:
        // A text is looked up by name; a number falls through and is set like any integer.
        if (json.isText()) {
            const auto& enumeration = static_cast<const EnumerationValue&>(type);
            enumeration.set(value, enumeration.names().valueOf(json.asText()));
            break;
        }
        [[fallthrough]];
    case ValueType::Kind::Integer:
        static_cast<const IntegerValue&>(type).set(value, json.asInteger());
        break;
    case ValueType::Kind::Float:
        static_cast<const FloatValue&>(type).set(value, json.asFloat());
        break;
    case ValueType::Kind::Text:
        static_cast<const TextValue&>(type).set(value, json.isNull() ? std::string_view() : json.asText());
        break;
    case ValueType::Kind::Numbers:
        return readNumbers(json, static_cast<const NumbersValue&>(type), value);
    case ValueType::Kind::Record:
        if (!json.isNull()) // what others write for "none": a record can't be that
            read(json, static_cast<const RecordValue&>(type).type(), value);
        break;
    case ValueType::Kind::List:
        return readList(json, static_cast<const ListValue&>(type), value);
    case ValueType::Kind::Map:
        return readMap(json, static_cast<const MapValue&>(type), value);
    case ValueType::Kind::Optional:
        return readOptional(json, static_cast<const OptionalValue&>(type), value);
    case ValueType::Kind::Owned:
        return readOwned(json, static_cast<const OwnedValue&>(type), value);
    case ValueType::Kind::Reference: // only templates and scenes set those
        break;
    }
}

void JsonReader::readNumbers(const Json& json, const NumbersValue& type, void* value)
{
    if (json.isNull())
        return;
    json.members(); // throws for what is no object
    for (size_t i = 0; i < type.names().size(); ++i) {
        const Json* number = json.find(type.names()[i], m_options.names);
        if (!number)
            continue;
        if (!type.isInteger()) {
            type.set(value, i, number->asFloat());
            continue;
        }
        // The old number is kept because only reading back shows whether the new one fitted. If a
        // component ends at 255, 300 is stored as 255, the two differ, 255 gives way to the old
        // number and an error follows. Components set before it keep their new values.
        const double before = type.get(value, i), whole = static_cast<double>(number->asInteger());
        type.set(value, i, whole); // saturates, and players keep as much of what they had
        if (!m_options.savedOnly && type.get(value, i) != whole) {
            type.set(value, i, before);
            throw Error(ErrorKind::InvalidData, std::to_string(number->asInteger()) + " is out of range");
        }
    }
}

// `i` counts the items in the data and `size` the elements that were read well. If item 1 of 5
// fails, the list shrinks to 1 and grows to 1 + 5 - 1 - 1 = 4, so items 2 to 4 land in places 1 to
// 3. The path still shows the item's index in the data.
void JsonReader::readList(const Json& json, const ListValue& type, void* list)
{
    type.resize(list, 0); // so that all elements start with their defaults
    if (json.isNull())
        return;
    const Json* wrapped = json.find(ListMember); // a list that tells its class
    size_t size = 0;
    const Json::List& items = (wrapped ? *wrapped : json).items();
    type.resize(list, items.size());
    for (size_t i = 0; i < items.size(); ++i) {
        const JsonPath::Step step(m_path, i);
        if (attempt([&] { read(items[i], type.element(), type.at(list, size)); })) {
            ++size;
        } else { // its place goes to the next one, fresh
            type.resize(list, size);
            type.resize(list, size + items.size() - i - 1);
        }
    }
}

// The old entries go first, so null leaves an empty map.
void JsonReader::readMap(const Json& json, const MapValue& type, void* map)
{
    type.clear(map);
    if (json.isNull())
        return;
    for (const auto& [name, value] : json.members()) {
        if (name == ClassMember)
            continue;
        const JsonPath::Step step(m_path, name);
        // Stays null when the key itself is refused; then there is no entry to erase below.
        void* element = nullptr;
        const bool fits = attempt([&] {
            element = insertKey(value, type, map, name);
            read(value, type.element(), element);
        });
        if (!fits && element)
            type.erase(map, name);
    }
}

// Turns a refused key into a PlacedError, so that attempt() can note it and go on with the next
// entry.
void* JsonReader::insertKey(const Json& json, const MapValue& type, void* map, std::string_view key) const
{
    try {
        return type.insert(map, key);
    } catch (const Error& error) { // an unknown id or name
        fail(json, error.what());
    }
}

void JsonReader::readOptional(const Json& json, const OptionalValue& type, void* optional)
{
    if (json.isNull())
        return type.reset(optional);
    // An element that is there already is read in place, so what the data doesn't mention
    // survives.
    void* present = const_cast<void*>(type.get(optional));
    read(json, type.element(), present ? present : type.emplace(optional));
}

void JsonReader::readOwned(const Json& json, const OwnedValue& type, void* pointer)
{
    if (json.isNull()) {
        type.make(pointer, nullptr);
        return;
    }
    const TypedObject present = type.get(pointer);
    // The class comes from the data, else from the present object, else from the base. This runs
    // before anything is replaced, so an unknown class name leaves the old object alone.
    const Type& wanted = classOf(json, type.base(), present.object ? *present.type : type.base());
    // Types are compared by address. An object of the same class is filled in place and keeps
    // fields the data leaves out; another class means a new object.
    const bool stays = present.object && present.type == &wanted;
    read(json, wanted, stays ? present.object : type.make(pointer, &wanted));
}

// No attempt() surrounds the root, so data that is no object throws here even with a problem list.
void fromJson(const Json& json, const Type& type, void* object, const JsonOptions& options)
{
    JsonReader(options).read(json, type, object);
}

void fromJson(const Json& json, const ValueType& type, void* value, const JsonOptions& options)
{
    JsonReader(options).read(json, type, value);
}

TypedObject makeFromJson(const Json& json, const Type& base, const JsonOptions& options)
{
    JsonReader reader(options);
    const Type& type = reader.classOf(json, base, base);
    if (!type.make)
        reader.fail(json, type.name + " is abstract: \"$type\" must name a class");
    // Destroys the object if reading throws; after release() it belongs to the caller, who gets
    // its type along with it.
    std::unique_ptr<void, void (*)(void*)> object(type.make(), type.destroy);
    reader.read(json, type, object.get());
    return {&type, object.release()};
}

} // namespace eng
