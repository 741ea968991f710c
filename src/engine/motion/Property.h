#pragma once

#include "engine/base/Maths.h"
#include "engine/objects/Handle.h"

#include <string_view>

namespace eng {

class Component;
class Object;
struct Field;

/// Something of an object that clips and templates move: its "position", "angles", "scale" or "active", or a
/// described field of one of its components. Found once, it costs next to nothing to move. It belongs to the
/// object's tree, so it holds in every life of a pooled one.
class Property {
public:
    /// Throws when there is no such property, or one that doesn't consist of numbers.
    static Property find(Object& object, std::string_view component, std::string_view name);

    bool exists() const { return Slots::exists(m_owner); }
    Vec4 read() const;
    void write(const Vec4& value) const; // the component hears of it, if that changes anything

private:
    enum class Kind : uint8_t {
        Position,
        Angles,
        Scale,
        Active,
        Enabled,
        Bool,
        Integer,
        Float,
        Numbers,
        Colour
    };

    Vec4 readField() const;
    void writeField(const Vec4& value) const;
    void findField(Component& component, std::string_view name);

    Kind m_kind = Kind::Position;
    HandleKey m_owner;
    Object* m_object = nullptr;
    Component* m_component = nullptr;
    const ValueType* m_type = nullptr;
    void* m_value = nullptr; // the field
    void* m_part = nullptr; // the component as its own class
    void (*m_afterWriting)(void* component) = nullptr;
};

} // namespace eng
