/*
 * Lets a clip move anything by name, as a `Vec4`. `find` settles once what the name means:
 * position, angles, scale or active of an object, or a field of one of its components, which
 * `findField` looks up in the type's description. The kind it stores then decides how `read` and
 * `write` reach the value. Single numbers and switches use x alone, and a name that can't be moved
 * throws while binding, not while playing.
 */
#include "engine/motion/Property.h"

#include "engine/base/Error.h"
#include "engine/base/Values.h"
#include "engine/objects/Component.h"

#include <cstring>

namespace eng {

namespace {

Component* componentOf(const Object& object, std::string_view className)
{
    const Type* type = Type::find(className);
    // Derived classes count too, and the first that fits wins. An unknown class name leaves `type`
    // null and so finds nothing.
    for (Component* component : object.components())
        if (type && typeOf(*component).isA(*type))
            return component;
    return nullptr;
}

} // namespace

Property Property::find(Object& object, std::string_view component, std::string_view name)
{
    Property property;
    property.m_object = &object;
    if (!component.empty()) {
        Component* owner = componentOf(object, component);
        if (!owner)
            throw Error(ErrorKind::InvalidData, path(&object) + " has no " + std::string(component));
        property.findField(*owner, name);
        return property;
    }
    property.m_owner = Slots::innerKeyOf(object);
    if (name == "position")
        property.m_kind = Kind::Position;
    else if (name == "angles")
        property.m_kind = Kind::Angles;
    else if (name == "scale")
        property.m_kind = Kind::Scale;
    else if (name == "active")
        property.m_kind = Kind::Active;
    else
        throw Error(ErrorKind::InvalidData, "objects have no \"" + std::string(name) + "\" that moves");
    return property;
}

void Property::findField(Component& component, std::string_view name)
{
    const Type& type = typeOf(component);
    m_owner = Slots::innerKeyOf(component);
    m_component = &component;
    // Both begin at the start of the whole component, whatever its class. `m_part` stays there for
    // `m_afterWriting`, while `m_value` moves on to the field.
    m_part = m_value = dynamic_cast<void*>(&component);
    const Field* field = type.find(name, m_value);
    if (!field)
        throw Error(ErrorKind::InvalidData, type.name + " has no field \"" + std::string(name) + "\"");
    m_value = field->in(m_value);
    m_type = &field->type();
    m_afterWriting = type.afterReading;
    switch (m_type->kind) {
    case ValueType::Kind::Bool:
        // Kept apart from other switches, so that writing goes through `setEnabled` instead of
        // straight into the field.
        m_kind = name == "enabled" ? Kind::Enabled : Kind::Bool;
        return;
    case ValueType::Kind::Integer:
    // Enumerations move as their numbers, through the same access as integers.
    case ValueType::Kind::Enumeration:
        m_kind = Kind::Integer;
        return;
    case ValueType::Kind::Float:
        m_kind = Kind::Float;
        return;
    case ValueType::Kind::Numbers:
        m_kind = Kind::Numbers;
        return;
    case ValueType::Kind::Text:
        // Of the values stored as text only colours move; they are read and written as their four
        // floats, not as text.
        if (static_cast<const TextValue*>(m_type)->type() == typeid(Colour)) {
            m_kind = Kind::Colour;
            return;
        }
        break;
    default:
        break;
    }
    throw Error(ErrorKind::InvalidData, type.name + "." + std::string(name) + " is nothing that moves");
}

Vec4 Property::read() const
{
    switch (m_kind) {
    case Kind::Position:
        return Vec4(m_object->localPosition(), 0);
    case Kind::Angles:
        return Vec4(m_object->localAngles(), 0);
    case Kind::Scale:
        return Vec4(m_object->localScale(), 0);
    case Kind::Active:
        return Vec4(m_object->isOn() ? 1 : 0, 0, 0, 0);
    default:
        return readField();
    }
}

void Property::write(const Vec4& value) const
{
    switch (m_kind) {
    case Kind::Position:
        return m_object->setLocalPosition(Vec3(value));
    case Kind::Angles:
        return m_object->setLocalAngles(Vec3(value));
    case Kind::Scale:
        return m_object->setLocalScale(Vec3(value));
    case Kind::Active:
        // In a mix from 0 to 1 the object goes on once the value reaches 0.5.
        return m_object->setActive(value.x >= 0.5f);
    case Kind::Enabled:
        return m_component->setEnabled(value.x >= 0.5f);
    default:
        // Rounded before the comparison: 2.6 and 3.4 both become 3, so an integer field is written
        // only when the whole number changes.
        const Vec4 fitting = m_kind == Kind::Integer ? Vec4(std::nearbyint(value.x), 0, 0, 0) : value;
        // A field that has this value already is left alone, which also spares the call of
        // `m_afterWriting` in frames where nothing moves.
        if (readField() == fitting)
            return;
        writeField(fitting);
        if (m_afterWriting)
            m_afterWriting(m_part);
    }
}

Vec4 Property::readField() const
{
    // Parts that the field doesn't have stay 0, as `write` compares all four.
    Vec4 value(0);
    switch (m_kind) {
    case Kind::Integer:
        // A float holds whole numbers exactly only up to 16777216; larger ones may come back
        // rounded.
        value.x = static_cast<float>(static_cast<const IntegerValue*>(m_type)->get(m_value));
        break;
    case Kind::Float:
        value.x = static_cast<float>(static_cast<const FloatValue*>(m_type)->get(m_value));
        break;
    case Kind::Numbers: {
        const auto& numbers = *static_cast<const NumbersValue*>(m_type);
        // A `Vec4` has room for four, so the field must not have more numbers than that.
        for (size_t i = 0; i < numbers.names().size(); ++i)
            value[static_cast<int>(i)] = static_cast<float>(numbers.get(m_value, i));
        break;
    }
    case Kind::Colour:
        // Copies the bytes as they are, which needs a `Colour` to be laid out as four floats in
        // the order of the `Vec4`.
        std::memcpy(&value, m_value, sizeof value);
        break;
    default:
        // `Bool` and `Enabled` both end here: only writing treats them differently.
        value.x = *static_cast<const bool*>(m_value) ? 1 : 0;
    }
    return value;
}

void Property::writeField(const Vec4& value) const
{
    const auto number = static_cast<double>(value.x);
    switch (m_kind) {
    case Kind::Integer:
        static_cast<const IntegerValue*>(m_type)->set(m_value, cut<int64_t>(number));
        break;
    case Kind::Float:
        static_cast<const FloatValue*>(m_type)->set(m_value, number);
        break;
    case Kind::Numbers: {
        const auto& numbers = *static_cast<const NumbersValue*>(m_type);
        // The same order as in `readField`, so that a value that was held goes back into the
        // numbers it came from.
        for (size_t i = 0; i < numbers.names().size(); ++i)
            numbers.set(m_value, i, static_cast<double>(value[static_cast<int>(i)]));
        break;
    }
    case Kind::Colour:
        std::memcpy(m_value, &value, sizeof value);
        break;
    default:
        *static_cast<bool*>(m_value) = value.x >= 0.5f;
    }
}

} // namespace eng
