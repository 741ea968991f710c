/*
 * Lets code that knows no C++ types read, write and build the fields of described classes through
 * void pointers. valueType picks one shared ValueType object for each C++ type, by compile-time
 * tests whose order matters, and the ...ValueOf templates cast the pointers back to that type.
 * DescribeAccess::build fills a Type with the class's name, base, hooks, functions and fields,
 * each field being an offset and a function that gives its ValueType. registerDescribed hands
 * build over as a function pointer. No cast from void is checked, so a pointer must belong to the
 * very type that its ValueType describes.
 */
#pragma once

// The templates behind Described.h. Only the one object file that describes a class instantiates them.

#include "engine/base/Error.h"
#include "engine/base/Values.h"
#include "engine/types/Described.h"

#include <limits>

namespace eng {

// --- values

template <class T>
concept HasIntegerForm = requires(T& value, const T& constant) {
    { constant.toInteger() } -> std::convertible_to<int64_t>;
    value.setInteger(int64_t());
};
template <class T>
concept HasTextForm = requires(T& value, const T& constant) {
    { constant.toText() } -> std::convertible_to<std::string>;
    value.setText(std::string_view());
};
// A std::string meets this too, so valueType has to test for texts before lists.
template <class T>
concept IsList = requires(T& list) {
    list.resize(size_t());
    list[size_t()];
    typename T::value_type;
};
// The mapped type keeps sets out, which have keys alone.
template <class T>
concept IsMap = requires(T& map) {
    typename T::key_type;
    typename T::mapped_type;
    map.clear();
};
// Fits std::unique_ptr and std::shared_ptr alike.
template <class T>
concept IsOwner = requires(T& owner) {
    typename T::element_type;
    owner.reset(owner.get());
};
template <class T> struct IsOptional : std::false_type { };
template <class T> struct IsOptional<std::optional<T>> : std::true_type { };
template <class T> struct IsHandle : std::false_type { };
template <class T> struct IsHandle<Handle<T>> : std::true_type { };
/// Classes of higher floors may describe their values by a function `describeValue(T*)` beside them.
template <class T>
concept DescribesItsValues = requires(T* type) {
    { describeValue(type) } -> std::same_as<const ValueType&>;
};

// Serves built-in integers by conversion and classes with an integer form by their own two
// methods.
template <class T> struct IntegerValueOf final : IntegerValue {
    IntegerValueOf()
        : IntegerValue(Kind::Integer)
    {
    }
    int64_t get(const void* value) const override
    {
        if constexpr (HasIntegerForm<T>)
            return static_cast<const T*>(value)->toInteger();
        else
            return static_cast<int64_t>(*static_cast<const T*>(value));
    }
    void set(void* value, int64_t number) const override
    {
        if constexpr (HasIntegerForm<T>) {
            static_cast<T*>(value)->setInteger(number);
        } else {
            // The number must survive the way there and back: 300 for a uint8_t becomes 44, and -1
            // becomes 255, so both throw. The test comes before the assignment, so a refused
            // number leaves the old value in place.
            if (static_cast<int64_t>(static_cast<T>(number)) != number)
                throw Error(ErrorKind::InvalidData, std::to_string(number) + " is out of range");
            *static_cast<T*>(value) = static_cast<T>(number);
        }
    }
    void copy(void* to, const void* from) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

template <class T> struct FloatValueOf final : FloatValue {
    FloatValueOf()
        : FloatValue(Kind::Float)
    {
    }
    double get(const void* value) const override
    {
        return static_cast<double>(*static_cast<const T*>(value));
    }
    // A float field rounds the double to its own precision.
    void set(void* value, double number) const override { *static_cast<T*>(value) = static_cast<T>(number); }
    bool isSingle() const override { return sizeof(T) == sizeof(float); }
    void copy(void* to, const void* from) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

template <class T> struct TextValueOf final : TextValue {
    TextValueOf()
        : TextValue(Kind::Text)
    {
    }
    std::string get(const void* value) const override
    {
        if constexpr (HasTextForm<T>)
            return static_cast<const T*>(value)->toText();
        else
            return *static_cast<const T*>(value);
    }
    void set(void* value, std::string_view text) const override
    {
        if constexpr (HasTextForm<T>)
            static_cast<T*>(value)->setText(text);
        else
            *static_cast<T*>(value) = text;
    }
    // Tells a plain std::string from the classes that merely have a text form, which share the
    // kind.
    const std::type_info& type() const override { return typeid(T); }
    void copy(void* to, const void* from) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

template <class T> struct EnumerationValueOf final : EnumerationValue {
    EnumerationValueOf()
        : EnumerationValue(Kind::Enumeration)
    {
    }
    int64_t get(const void* value) const override
    {
        return static_cast<int64_t>(*static_cast<const T*>(value));
    }
    // Unlike integers, the number isn't checked: one that has no name is stored too.
    void set(void* value, int64_t number) const override { *static_cast<T*>(value) = static_cast<T>(number); }
    const EnumerationNames& names() const override { return namesOf<T>(); }
    void copy(void* to, const void* from) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

// Left undefined, so that HasNumbersForm is false for any type without a specialisation. A type
// given one must consist of its numbers alone, side by side in the order of the names, because
// NumbersValueOf reads it as an array.
template <class T> struct NumbersForm;
template <class T>
concept HasNumbersForm = requires { NumbersForm<T>::names; };
inline constexpr std::string_view VectorNames[] = {"x", "y", "z", "w"};
inline constexpr std::string_view RectangleNames[] = {"x", "y", "width", "height"};
template <int N, class Number> struct NumbersForm<glm::vec<N, Number, glm::defaultp>> {
    using number = Number;
    // Takes the first N names: a vector of two has "x" and "y". N can't exceed the four names
    // there are.
    static constexpr std::span<const std::string_view> names{VectorNames, N};
};
template <> struct NumbersForm<Rect> {
    using number = float;
    static constexpr std::span<const std::string_view> names{RectangleNames};
};

template <class T> struct NumbersValueOf final : NumbersValue {
    using Number = typename NumbersForm<T>::number;
    NumbersValueOf()
        : NumbersValue(Kind::Numbers)
    {
    }
    std::span<const std::string_view> names() const override { return NumbersForm<T>::names; }
    // The index counts as in names() and isn't checked.
    double get(const void* value, size_t index) const override
    {
        return static_cast<double>(static_cast<const Number*>(value)[index]);
    }
    void set(void* value, size_t index, double number) const override
    {
        // Converting a double that an integer can't hold is undefined in C++, so whole numbers go
        // through cut rather than a bare cast.
        if constexpr (std::is_integral_v<Number>)
            static_cast<Number*>(value)[index] = cut<Number>(number);
        else
            static_cast<Number*>(value)[index] = static_cast<Number>(number);
    }
    bool isInteger() const override { return std::is_integral_v<Number>; }
    void copy(void* to, const void* from) const override
    {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

// Has no access functions of its own: whoever handles a record goes through the fields of its
// Type.
template <class T> struct RecordValueOf final : RecordValue {
    RecordValueOf()
        : RecordValue(Kind::Record)
    {
    }
    const Type& type() const override { return typeOf<T>(); }
};

template <class T> struct ListValueOf final : ListValue {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "a vector of bool has no elements to point at");
    ListValueOf()
        : ListValue(Kind::List)
    {
    }
    // Asked for on demand and not in the constructor, so a record may hold a list of its own type
    // without endless recursion.
    const ValueType& element() const override { return valueType<typename T::value_type>(); }
    size_t size(const void* list) const override { return static_cast<const T*>(list)->size(); }
    // The index must be below size. The address holds until the list is resized, which may move
    // all elements.
    const void* at(const void* list, size_t index) const override
    {
        return &(*static_cast<const T*>(list))[index];
    }
    void* at(void* list, size_t index) const override { return &(*static_cast<T*>(list))[index]; }
    // Growing adds elements with their default values; shrinking drops them from the end.
    void resize(void* list, size_t size) const override { static_cast<T*>(list)->resize(size); }
};

// Shows keys as text, whatever their type, so that a map can be handled by names alone. keyText
// and setKey are each other's reverse: the integer key 7 is "7" outside.
template <class T> struct MapValueOf final : MapValue {
    using Key = typename T::key_type;
    MapValueOf()
        : MapValue(Kind::Map)
    {
    }
    const ValueType& element() const override { return valueType<typename T::mapped_type>(); }
    // Entries come in the map's own order. The key's text is made for the call and is gone after
    // it, while the value's address points into the map.
    void forEach(
        const void* map, const std::function<void(const std::string&, const void*)>& call) const override
    {
        for (const auto& [key, value] : *static_cast<const T*>(map))
            call(keyText(key), &value);
    }
    void clear(void* map) const override { static_cast<T*>(map)->clear(); }
    // Gives the value that is already there under this key, or else a new default one; nothing
    // existing is overwritten.
    void* insert(void* map, std::string_view text) const override
    {
        Key key{};
        setKey(key, text);
        return &(*static_cast<T*>(map))[key];
    }
    void erase(void* map, std::string_view text) const override
    {
        Key key{};
        setKey(key, text);
        static_cast<T*>(map)->erase(key);
    }

private:
    // A key type must be of the kind Text, Enumeration or Integer. The last is assumed when the
    // first two don't fit, and that cast isn't checked.
    static std::string keyText(const Key& key)
    {
        const ValueType& type = valueType<Key>();
        if (type.kind == Kind::Text)
            return static_cast<const TextValue&>(type).get(&key);
        if (type.kind == Kind::Enumeration) {
            const auto& enumeration = static_cast<const EnumerationValue&>(type);
            return enumeration.names().nameOf(enumeration.get(&key));
        }
        return std::to_string(static_cast<const IntegerValue&>(type).get(&key));
    }
    static void setKey(Key& key, std::string_view text)
    {
        const ValueType& type = valueType<Key>();
        if (type.kind == Kind::Text)
            static_cast<const TextValue&>(type).set(&key, text);
        else if (type.kind == Kind::Enumeration)
            static_cast<const EnumerationValue&>(type).set(
                &key, static_cast<const EnumerationValue&>(type).names().valueOf(text));
        else // a number as text: an enumeration without names reads just that
            static_cast<const IntegerValue&>(type).set(&key, EnumerationNames{}.valueOf(text));
    }
};

template <class T> struct OptionalValueOf final : OptionalValue {
    OptionalValueOf()
        : OptionalValue(Kind::Optional)
    {
    }
    const ValueType& element() const override { return valueType<typename T::value_type>(); }
    // Null stands for an empty optional.
    const void* get(const void* optional) const override
    {
        const T& value = *static_cast<const T*>(optional);
        return value ? &*value : nullptr;
    }
    // Replaces a value that is already there by a fresh default one, so what it held is lost.
    void* emplace(void* optional) const override { return &static_cast<T*>(optional)->emplace(); }
    void reset(void* optional) const override { static_cast<T*>(optional)->reset(); }
};

// The pointer may hold any class derived from Element, so get and make deal in the concrete class
// together with its Type, not in Element.
template <class T> struct OwnedValueOf final : OwnedValue {
    using Element = std::remove_const_t<typename T::element_type>;
    OwnedValueOf()
        : OwnedValue(Kind::Owned)
    {
    }
    const Type& base() const override { return typeOf<Element>(); }
    TypedObject get(const void* pointer) const override
    {
        auto* object = const_cast<Element*>(static_cast<const T*>(pointer)->get());
        if (!object)
            return {};
        // The dynamic cast to void* gives the start of the whole object. That matters when Element
        // isn't its first base: with Element 16 bytes into the object, the offsets of the concrete
        // Type would otherwise be counted 16 bytes too far on. A class without virtual functions
        // can't be asked, so there the declared type is taken.
        if constexpr (std::is_polymorphic_v<Element>)
            return {&typeOf(*object), dynamic_cast<void*>(object)};
        else
            return {&typeOf<Element>(), object};
    }
    // No type empties the pointer. Otherwise the old object is replaced by a new one, whose
    // address is returned as that of its concrete class, ready for the fields of the given type.
    void* make(void* pointer, const Type* type) const override
    {
        if (!type) {
            static_cast<T*>(pointer)->reset();
            return nullptr;
        }
        // Both tests precede the change, so a refusal keeps the old object. An abstract class, or
        // one without a default constructor, has no make.
        if (!type->isA(base()) || !type->make)
            throw Error(ErrorKind::InvalidData, type->name + " can't stand for a " + base().name);
        void* object = type->make();
        // upTo turns the address of the concrete object into that of its Element part, which may
        // differ. With the default deleter the object is later deleted as an Element, so an
        // Element with heirs needs a virtual destructor.
        static_cast<T*>(pointer)->reset(static_cast<Element*>(type->upTo(base(), object)));
        return object;
    }
};

// The first test that fits decides. A type's own describeValue goes before everything, bool before
// the integers, to which it also belongs, and text before lists. What fits nothing is taken for a
// described class. Each object is a local static, made at the first call and shared from then on,
// so the references stay valid.
template <class T> const ValueType& valueType()
{
    if constexpr (DescribesItsValues<T>) {
        return describeValue(static_cast<T*>(nullptr));
    } else if constexpr (std::is_same_v<T, bool>) {
        static const BoolValue type;
        return type;
    } else if constexpr (std::is_enum_v<T>) {
        static const EnumerationValueOf<T> type;
        return type;
    } else if constexpr (std::is_integral_v<T> || HasIntegerForm<T>) {
        static const IntegerValueOf<T> type;
        return type;
    } else if constexpr (std::is_floating_point_v<T>) {
        static const FloatValueOf<T> type;
        return type;
    } else if constexpr (std::is_same_v<T, std::string> || HasTextForm<T>) {
        static const TextValueOf<T> type;
        return type;
    } else if constexpr (HasNumbersForm<T>) {
        static const NumbersValueOf<T> type;
        return type;
    } else if constexpr (IsHandle<T>::value) {
        return T::valueType(); // lives with the handles, on a higher floor
    } else if constexpr (IsOptional<T>::value) {
        static const OptionalValueOf<T> type;
        return type;
    } else if constexpr (IsMap<T>) {
        static const MapValueOf<T> type;
        return type;
    } else if constexpr (IsList<T>) {
        static const ListValueOf<T> type;
        return type;
    } else if constexpr (IsOwner<T>) {
        static const OwnedValueOf<T> type;
        return type;
    } else {
        static const RecordValueOf<T> type;
        return type;
    }
}

// --- classes

/// Which hooks a component class has; defined beside Component, which this floor doesn't know.
template <class T> struct HooksOf {
    // No hooks unless specialised. A specialisation must be visible before build is instantiated
    // for its class.
    static constexpr uint32_t value = 0;
};

// DESCRIBED makes this a friend of the class, so the functions here reach private fields, methods
// and constructors.
struct DescribeAccess {
    template <class T, int N = 1> static void addFields(Type& type)
    {
        constexpr auto declaration = T::describeField(static_cast<Rank<N>*>(nullptr));
        using Declaration = std::remove_const_t<decltype(declaration)>;
        if constexpr (!std::is_same_v<Declaration, NoMoreFields>) {
            add<T>(type, declaration);
            addFields<T, Declaration::rank + 1>(type);
        }
    }

    template <class T, int N, class Class, class Member>
    static void add(Type& type, const FieldDeclaration<N, Class, Member>& declaration)
    {
        // Stores the address of valueType<Member>, not its result, so that describing a class
        // doesn't at once need the descriptions of all its fields.
        type.fields.push_back(
            {declaration.name, offsetOf<T>(declaration.member), &valueType<Member>, declaration.flags});
    }

    // Takes methods that return nothing and aren't const; others fit no overload and don't
    // compile. Whatever the method's parameter, the stored call has the same form: it gets an
    // integer and a text and uses the one that fits, or neither.
    template <class T, int N, class Class, class... Arguments>
    static void add(Type& type, const MethodDeclaration<N, void (Class::*)(Arguments...)>& declaration)
    {
        static_assert(sizeof...(Arguments) <= 1, "a bound method takes one argument at most");
        // Copied because the lambdas outlive the declaration.
        const auto function = declaration.function;
        Method method{declaration.name, Method::Argument::None, {}};
        if constexpr (sizeof...(Arguments) == 0) {
            method.call = [function](void* object, int64_t, const std::string&) {
                (static_cast<T*>(object)->*function)();
            };
        } else if constexpr ((std::is_integral_v<std::remove_cvref_t<Arguments>> && ...)) {
            // bool is an integral type too, so any integer but 0 arrives as true.
            method.argument = Method::Argument::Integer;
            method.call = [function](void* object, int64_t integer, const std::string&) {
                (static_cast<T*>(object)->*function)(static_cast<Arguments>(integer)...);
            };
        } else {
            method.argument = Method::Argument::Text;
            method.call = [function](void* object, int64_t, const std::string& text) {
                (static_cast<T*>(object)->*function)(static_cast<Arguments>(text)...);
            };
        }
        type.methods.push_back(std::move(method));
    }

    // A pointer to a method also has the form Notice Class::*, with a function type for Notice;
    // the requirement keeps it out.
    template <class T, int N, class Class, class Notice>
        requires std::is_class_v<Notice>
    static void add(Type& type, const MethodDeclaration<N, Notice Class::*>& declaration)
    {
        const auto notice = declaration.function;
        type.events.push_back({declaration.name,
            [notice](void* object, EventHearer& hearer) { (static_cast<T*>(object)->*notice).add(hearer); }});
    }

    /// Only addresses are computed: there is no object of T here.
    template <class T, class Class, class Member>
    [[clang::no_sanitize("undefined")]] static size_t offsetOf(Member Class::* member)
    {
        // Room of the right size and alignment stands in for an object. The distance from its
        // start to the member is the offset; the standard offsetof would need the member's name
        // instead of a pointer.
        alignas(T) static char room[sizeof(T)];
        return static_cast<size_t>(reinterpret_cast<char*>(&(reinterpret_cast<T*>(room)->*member)) - room);
    }

    template <class T> static void build(Type& type)
    {
        type.name = className(typeid(T));
        type.index = typeid(T);
        type.hooks = HooksOf<T>::value;
        // A class that can't be made this way leaves make unset, which OwnedValueOf::make tests
        // for.
        if constexpr (!std::is_abstract_v<T> && requires { new T(); }) {
            type.make = []() -> void* { return new T(); };
        }
        // Expects the address of the T itself, not that of a base part.
        type.destroy = [](void* object) { delete static_cast<T*>(object); };
        using Base = typename T::DescribedBase;
        if constexpr (!std::is_void_v<Base>) {
            static_assert(std::is_base_of_v<Base, T>, "DESCRIBED names a class that is no base");
            // A class template has no static object of its own to register it, so its heir does
            // that, before asking for its Type.
            if constexpr (requires { Base::IsDescribedByHeirs; })
                registerDescribed<Base>();
            type.base = &typeOf<Base>();
            // The way leads through T, since a void pointer doesn't know its class; the address
            // changes if Base isn't the first base.
            type.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
        }
        // The two functions are optional and found by name, inherited ones included.
        if constexpr (requires(T& object) { object.afterReading(); })
            type.afterReading = [](void* object) { static_cast<T*>(object)->afterReading(); };
        if constexpr (requires(T& object) { object.beforeWriting(); })
            type.beforeWriting = [](void* object) { static_cast<T*>(object)->beforeWriting(); };
        addFields<T>(type);
    }
};

template <class T> void registerDescribed()
{
    // Static because registerType takes just a view of the name, which would dangle if it were
    // kept beyond this call. Several heirs of one class template may each register it, so the same
    // class can arrive there more than once.
    static const std::string name = className(typeid(T));
    registerType(typeid(T), name, &DescribeAccess::build<T>);
}

} // namespace eng
