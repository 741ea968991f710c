#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace eng {

class Thing;
class Type;
template <class T> class Handle;

/// How the values of one C++ type are read and written by code that doesn't know the type: settings files,
/// saved modules, templates and logs all go through it. Each kind has its own subclass below.
class ValueType {
public:
    enum class Kind {
        Bool,
        Integer, // also dates, spans and masks: one 64-bit number
        Float,
        Text, // also ids, colours and asset addresses: whatever reads and writes itself as one text
        Enumeration,
        Numbers, // vectors and rectangles: a few numbers with names
        Record,
        List,
        Map,
        Optional,
        Owned, // a polymorphic object behind a pointer, or none
        Reference, // a handle to an object or component of the same file
    };

    explicit ValueType(Kind kind)
        : kind(kind)
    {
    }
    virtual ~ValueType() = default;

    /// Copies a leaf value; lists, records and references are walked by whoever copies them.
    virtual void copy(void* to, const void* from) const;

    const Kind kind;
};

class BoolValue final : public ValueType {
public:
    BoolValue()
        : ValueType(Kind::Bool)
    {
    }
    void copy(void* to, const void* from) const override
    {
        *static_cast<bool*>(to) = *static_cast<const bool*>(from);
    }
};

class IntegerValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual int64_t get(const void* value) const = 0;
    virtual void set(void* value, int64_t number) const = 0; // throws when it doesn't fit
};

class FloatValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual double get(const void* value) const = 0;
    virtual void set(void* value, double number) const = 0;
    virtual bool isSingle() const = 0;
};

class TextValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual std::string get(const void* value) const = 0;
    virtual void set(void* value, std::string_view text) const = 0; // throws on a wrong form
    virtual const std::type_info& type() const = 0; // lets checkers and writers know ids and addresses
};

/// The names of an enumeration, in the order of its declaration.
struct EnumerationNames {
    std::vector<std::pair<std::string, int64_t>> entries;

    std::string nameOf(int64_t value) const; // an unknown value prints as its number
    int64_t valueOf(std::string_view name) const; // throws for an unknown name; takes numbers too
};

class EnumerationValue : public IntegerValue {
public:
    using IntegerValue::IntegerValue;
    virtual const EnumerationNames& names() const = 0;
};

class NumbersValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual std::span<const std::string_view> names() const = 0;
    virtual double get(const void* value, size_t index) const = 0;
    virtual void set(void* value, size_t index, double number) const = 0;
    virtual bool isInteger() const = 0;
};

class RecordValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual const Type& type() const = 0;
};

class ListValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual const ValueType& element() const = 0;
    virtual size_t size(const void* list) const = 0;
    virtual const void* at(const void* list, size_t index) const = 0;
    virtual void* at(void* list, size_t index) const = 0;
    virtual void resize(void* list, size_t size) const = 0; // new elements have their type's defaults
};

class MapValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual const ValueType& element() const = 0;
    virtual void forEach(
        const void* map, const std::function<void(const std::string& key, const void*)>&) const
        = 0;
    virtual void clear(void* map) const = 0;
    virtual void* insert(void* map, std::string_view key) const = 0; // the present one, if the key is there
    virtual void erase(void* map, std::string_view key) const = 0;
};

class OptionalValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual const ValueType& element() const = 0;
    virtual const void* get(const void* optional) const = 0; // null when empty
    virtual void* emplace(void* optional) const = 0;
    virtual void reset(void* optional) const = 0;
};

/// The object's own address and class, whatever the pointer's.
struct TypedObject {
    const Type* type = nullptr;
    void* object = nullptr;
};

class OwnedValue : public ValueType {
public:
    using ValueType::ValueType;
    virtual const Type& base() const = 0;
    virtual TypedObject get(const void* pointer) const = 0;
    /// Replaces what is there by a new object of that class, or by none; throws for a foreign class.
    virtual void* make(void* pointer, const Type* type) const = 0;
};

class ReferenceValue : public ValueType {
public:
    using ValueType::ValueType;
    /// The object itself or its first component that fits; false when it has none.
    virtual bool assign(void* handle, Thing* target) const = 0;
    virtual Thing* get(const void* handle) const = 0;
    virtual std::string targetName() const = 0;
};

/// The one description of T's values.
template <class T> const ValueType& valueType();

} // namespace eng
