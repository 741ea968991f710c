/*
 * Builds a Json tree from objects and values by their type descriptions, the counterpart of
 * JsonReader. toJson starts a JsonWriter; write() for objects gathers fields through addFields(),
 * which calls write() for values, and that one returns to the first for records and owned objects.
 * Converters from the options are asked before the built-in ways. A class name is written for
 * owned objects, and at the root if the options want it.
 */
#include "engine/data/JsonConverter.h"

namespace eng {

Json JsonWriter::write(const Type& type, const void* object, Naming naming)
{
    // The hook may change the object to get it ready, so an object whose type has one must not lie
    // in constant memory.
    void* changeable = const_cast<void*>(object);
    if (type.beforeWriting)
        type.beforeWriting(changeable);
    Json json = Json::object();
    // Added before the fields, so it comes first in the object.
    if (naming == Naming::WithClass)
        json["$type"] = type.name;
    addFields(type, changeable, json.members());
    return json;
}

// Walks up the bases, moving the pointer with toBase at each step. For C from B from A the order
// is A, B, C, or C, B, A with ownFieldsFirst.
void JsonWriter::addFields(const Type& type, const void* part, Json::Object& members)
{
    const auto addBase = [&] {
        if (type.base)
            addFields(*type.base, type.toBase(const_cast<void*>(part)), members);
    };
    if (!m_options.ownFieldsFirst)
        addBase();
    for (const Field& field : type.fields) {
        const ValueType& valueType = field.type();
        const bool isLeftOut = m_options.savedOnly && hasFlag(field.flags, FieldFlags::NotSaved);
        // References are left out even when everything else is written, as the reader wouldn't set
        // them.
        if (!isLeftOut && valueType.kind != ValueType::Kind::Reference)
            members.push_back({std::string(field.name), write(valueType, field.in(part), &field)});
    }
    if (m_options.ownFieldsFirst)
        addBase();
}

// Of several names for one number the first entry wins. A number without a name is written as a
// number, which the reader accepts for an enumeration too.
Json JsonWriter::writeInteger(const IntegerValue& type, const void* value) const
{
    const int64_t number = type.get(value);
    if (type.kind == ValueType::Kind::Enumeration && m_options.enumerations == EnumerationForm::Name)
        for (const auto& [name, known] : static_cast<const EnumerationValue&>(type).names().entries)
            if (known == number)
                return name;
    return number;
}

Json JsonWriter::write(const ValueType& type, const void* value, const Field* field)
{
    for (const JsonConverter* converter : m_options.converters)
        if (converter->takes(type, field))
            return converter->write(type, value, *this);

    switch (type.kind) {
    case ValueType::Kind::Bool:
        return *static_cast<const bool*>(value);
    case ValueType::Kind::Integer:
    case ValueType::Kind::Enumeration:
        return writeInteger(static_cast<const IntegerValue&>(type), value);
    case ValueType::Kind::Float: {
        const auto& number = static_cast<const FloatValue&>(type);
        // A single is passed on as float: widened to double, 0.1f would be 0.10000000149011612.
        return number.isSingle() ? Json(static_cast<float>(number.get(value))) : Json(number.get(value));
    }
    case ValueType::Kind::Text:
        return static_cast<const TextValue&>(type).get(value);
    case ValueType::Kind::Numbers: {
        const auto& numbers = static_cast<const NumbersValue&>(type);
        Json json = Json::object();
        for (size_t i = 0; i < numbers.names().size(); ++i) {
            const double number = numbers.get(value, i);
            // Components that aren't integers go through float, whatever precision get() returned.
            json[numbers.names()[i]]
                = numbers.isInteger() ? Json(static_cast<int64_t>(number)) : Json(static_cast<float>(number));
        }
        return json;
    }
    case ValueType::Kind::Record:
        // The description fixes a record's type and the reader asks for no class there, so none is
        // written.
        return write(static_cast<const RecordValue&>(type).type(), value, Naming::Bare);
    case ValueType::Kind::List: {
        const auto& list = static_cast<const ListValue&>(type);
        Json json = Json::list();
        for (size_t i = 0; i < list.size(value); ++i)
            json.add(write(list.element(), list.at(value, i)));
        return json;
    }
    case ValueType::Kind::Map: {
        const auto& map = static_cast<const MapValue&>(type);
        Json json = Json::object();
        map.forEach(value, [&](const std::string& key, const void* element) {
            json.members().push_back({key, write(map.element(), element)});
        });
        return json;
    }
    case ValueType::Kind::Optional: {
        const auto& optional = static_cast<const OptionalValue&>(type);
        const void* element = optional.get(value);
        return element ? write(optional.element(), element) : Json();
    }
    case ValueType::Kind::Owned: {
        const TypedObject target = static_cast<const OwnedValue&>(type).get(value);
        // The object may be of a class derived from the declared one, so the name has to go along
        // for the reader to make the right one.
        return target.object ? write(*target.type, target.object, Naming::WithClass) : Json();
    }
    case ValueType::Kind::Reference:
        // Fields of this kind never come here, but an element of a list, map or optional could; it
        // gets a default Json.
        break;
    }
    return {};
}

Json toJson(const Type& type, const void* object, const JsonOptions& options)
{
    return JsonWriter(options).write(
        type, object, options.namesClass ? JsonWriter::Naming::WithClass : JsonWriter::Naming::Bare);
}

// namesClass has no say here, as a value at the root has no naming of its own; owned objects
// within still tell their class.
Json toJson(const ValueType& type, const void* value, const JsonOptions& options)
{
    return JsonWriter(options).write(type, value);
}

} // namespace eng
