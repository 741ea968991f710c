#pragma once

#include "engine/types/ValueType.h"

#include <typeindex>

namespace eng {

enum class FieldFlags : uint8_t {
    None = 0,
    NotSaved = 1, // not written into saved documents; settings and templates still set it
    CloudShared = 2,
};

constexpr bool hasFlag(FieldFlags flags, FieldFlags flag)
{
    return (static_cast<uint8_t>(flags) & static_cast<uint8_t>(flag)) != 0;
}

struct Field {
    std::string_view name; // as stored
    size_t offset = 0;
    const ValueType& (*type)() = nullptr;
    FieldFlags flags = FieldFlags::None;

    void* in(void* object) const { return static_cast<char*>(object) + offset; }
    const void* in(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// A function that a template may bind to a control's event, with none or one argument.
struct Method {
    enum class Argument { None, Integer, Text };
    std::string_view name;
    Argument argument = Argument::None;
    std::function<void(void* object, int64_t integer, const std::string& text)> call;
};

class EventHearer;

/// A notice of a component, to which a template may bind such functions.
struct Event {
    std::string_view name;
    std::function<void(void* object, EventHearer& hearer)> add;
};

/// What the program knows of a described class. There is one for each, made on first use.
class Type {
public:
    std::string name; // without its namespace
    std::type_index index{typeid(void)};
    const Type* base = nullptr;
    std::vector<Field> fields; // its own, in the order of the class
    std::vector<Method> methods;
    std::vector<Event> events;
    uint32_t hooks = 0; // which of a component's hooks the class has

    void* (*make)() = nullptr; // none for an abstract class
    void (*destroy)(void* object) = nullptr;
    void* (*toBase)(void* object) = nullptr; // moves the address to the base part
    void (*afterReading)(void* object) = nullptr;
    void (*beforeWriting)(void* object) = nullptr;

    bool isA(const Type& other) const;
    /// Calls with each field and the address of the part that holds it, base fields first.
    void forEachField(void* object, const std::function<void(const Field&, void* part)>& call) const;
    /// Also looks through the bases; `part` becomes the address of the part that holds the field.
    const Field* find(std::string_view fieldName, void*& part) const;
    const Method* findMethod(std::string_view methodName, void*& part) const;
    const Event* findEvent(std::string_view eventName, void*& part) const;
    /// The address of the part that `target` describes; `target` must be this class or a base.
    void* upTo(const Type& target, void* object) const;

    static const Type* find(std::string_view name); // none when unknown
    static const Type* find(std::type_index index);
    static const Type& require(
        std::string_view name, const Type& expectedBase); // throws for unknown and foreign ones
    static const Type& require(std::type_index index); // throws, naming the class that lacks DESCRIBED
    static std::vector<const Type*> heirsOf(const Type& base); // those that can be made, by name
};

template <class T> const Type& typeOf()
{
    static const Type& type = Type::require(typeid(T));
    return type;
}

/// The concrete class of any object of a polymorphic class.
template <class T> const Type& typeOf(const T& object)
{
    return Type::require(typeid(object));
}

/// A new object of the named class, which must be `Base` or derive from it.
template <class Base> std::unique_ptr<Base> make(std::string_view className)
{
    const Type& type = Type::require(className, typeOf<Base>());
    return std::unique_ptr<Base>(static_cast<Base*>(type.upTo(typeOf<Base>(), type.make())));
}

/// Short class name of an object, for messages; works for classes without a description too.
std::string className(const std::type_info& type);
template <class T> std::string className(const T& object)
{
    return className(typeid(object));
}

/// A concrete class as a map key.
template <class T> std::type_index keyOf()
{
    return typeid(T);
}
template <class T> std::type_index keyOf(const T& object)
{
    return typeid(object);
}

} // namespace eng
