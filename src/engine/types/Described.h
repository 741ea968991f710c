/*
 * Turns macro lines inside a class into a description that can be walked at compile time, and
 * enumerations into tables of names and values. Each FIELD or BINDABLE leaves an overload of
 * describeField whose parameter encodes its distance from the DESCRIBED line; overload resolution
 * then yields them one after another. DESCRIBED also leaves a static object that registers the
 * class where ENG_DESCRIBED_HERE is true. The templates that do the describing come in by the
 * include at the end, since they need the declarations made here.
 */
#pragma once

#include "engine/types/Type.h"

// A described class declares its fields once, one a line:
//
//     class MasonSetting final : public SettingObject {
//         DESCRIBED(MasonSetting, SettingObject)     // the base may be left out
//     public:
//         FIELD(double, StonePerHealth) = 0.25;
//         FIELD(int, m_Charges, eng::storedAs("C"));
//         BINDABLE(OnClicked)                        // a method that templates may bind to an event,
//         BINDABLE(clicked)                          // or a notice that is such an event
//
// Every FIELD leaves a static function for its line; a walk over the lines finds them in order. The class is
// described in one object file only: that of the source that defines it, or, for a class in a header, a
// source that the build writes for the header's folder.

#ifdef ENG_DESCRIBED_FOLDER
#define ENG_DESCRIBED_HERE eng::liesIn(ENG_DESCRIBED_FOLDER, __FILE__)
#else
// The include level is 0 in the source file being compiled and higher in whatever it includes, so
// a class in a header isn't described by this rule.
#define ENG_DESCRIBED_HERE (__INCLUDE_LEVEL__ == 0)
#endif

// The describeField made here is the end of the walk: it has the last rank, so it is chosen when
// no further field is left. It also hides the functions of a described base, so that a class lists
// its own fields and not its base's again.
#define DESCRIBED(Class, ...)                                                                                \
    friend struct eng::DescribeAccess;                                                                       \
    friend struct eng::HookAccess;                                                                           \
    using Described = Class;                                                                                 \
    using DescribedBase = eng::DescribedBaseOf<__VA_ARGS__>;                                                 \
    [[maybe_unused]] static constexpr int DescribedLine = __LINE__;                                          \
    static constexpr eng::NoMoreFields describeField(eng::Rank<eng::LastRank>*)                              \
    {                                                                                                        \
        return {};                                                                                           \
    }                                                                                                        \
    static inline eng::DescribedHere<Class, ENG_DESCRIBED_HERE> s_DescribedHere;

/// For a class template: whatever derives from it describes it too.
#define DESCRIBED_TEMPLATE(Class, ...)                                                                       \
    friend struct eng::DescribeAccess;                                                                       \
    friend struct eng::HookAccess;                                                                           \
    using Described = Class;                                                                                 \
    using DescribedBase = eng::DescribedBaseOf<__VA_ARGS__>;                                                 \
    [[maybe_unused]] static constexpr int DescribedLine = __LINE__;                                          \
    static constexpr bool IsDescribedByHeirs = true;                                                         \
    static constexpr eng::NoMoreFields describeField(eng::Rank<eng::LastRank>*)                              \
    {                                                                                                        \
        return {};                                                                                           \
    }

// Needs a line of its own below DESCRIBED: two on one line would declare the same function twice,
// and one on the line of DESCRIBED has rank 0, while the walk starts at 1. A type with a comma
// outside parentheses, such as a map, needs an alias, or the macro splits it. The field's
// declaration comes last so that an initialiser may follow.
#define FIELD(FieldType, Name, ...)                                                                          \
    static constexpr auto describeField(eng::Rank<__LINE__ - DescribedLine>*)                                \
    {                                                                                                        \
        return eng::declareField<__LINE__ - DescribedLine>(                                                  \
            #Name, &Described::Name __VA_OPT__(, ) __VA_ARGS__);                                             \
    }                                                                                                        \
    FieldType Name

// The method must not be overloaded, as decltype couldn't tell which one is meant. It is declared
// apart from this line, unlike a FIELD.
#define BINDABLE(Name)                                                                                       \
    static constexpr auto describeField(eng::Rank<__LINE__ - DescribedLine>*)                                \
    {                                                                                                        \
        return eng::MethodDeclaration<__LINE__ - DescribedLine, decltype(&Described::Name)>{                 \
            #Name, &Described::Name};                                                                        \
    }

/// An enumeration that knows its names. Stands in a namespace, not in a class.
#define ENUMERATION(Name, ...)                                                                               \
    enum class Name { __VA_ARGS__ };                                                                         \
    inline const eng::EnumerationNames& enumerationNames(Name*)                                              \
    {                                                                                                        \
        using enum Name;                                                                                     \
        static const eng::EnumerationNames names                                                             \
            = eng::parseEnumeration(#__VA_ARGS__, {ENG_FOR_EACH(ENG_ENUMERATOR, __VA_ARGS__)});              \
        return names;                                                                                        \
    }
// "Common = 2" becomes (eng::EnumeratorValue) Common = 2. The cast binds more tightly than the
// assignment, so Common is wrapped first and the 2 is then assigned to the wrapper, which ignores
// it.
#define ENG_ENUMERATOR(Declaration) (eng::EnumeratorValue) Declaration,
// Kept apart from ENG_FOR_EACH_AGAIN so that the two meet as a call only in the next pass; a macro
// isn't expanded again within its own expansion.
#define ENG_PARENTHESES ()
// Every pass over the text lets ENG_FOR_EACH_NEXT take one more item. The innermost level alone
// gives 4 * 4 * 4 = 64 passes; a list that outruns the passes leaves an unexpanded macro name
// behind and doesn't compile.
#define ENG_EXPAND(...) ENG_EXPAND3(ENG_EXPAND3(ENG_EXPAND3(ENG_EXPAND3(__VA_ARGS__))))
#define ENG_EXPAND3(...) ENG_EXPAND2(ENG_EXPAND2(ENG_EXPAND2(ENG_EXPAND2(__VA_ARGS__))))
#define ENG_EXPAND2(...) ENG_EXPAND1(ENG_EXPAND1(ENG_EXPAND1(ENG_EXPAND1(__VA_ARGS__))))
#define ENG_EXPAND1(...) __VA_ARGS__
#define ENG_FOR_EACH(Macro, ...) __VA_OPT__(ENG_EXPAND(ENG_FOR_EACH_NEXT(Macro, __VA_ARGS__)))
#define ENG_FOR_EACH_NEXT(Macro, First, ...)                                                                 \
    Macro(First) __VA_OPT__(ENG_FOR_EACH_AGAIN ENG_PARENTHESES(Macro, __VA_ARGS__))
#define ENG_FOR_EACH_AGAIN() ENG_FOR_EACH_NEXT

namespace eng {

struct DescribeAccess;
struct HookAccess;

// "src/engine/text/Texts.h" is cut to "src/engine/text", which ends with "engine/text". A path
// without a slash is compared whole.
constexpr bool liesIn(std::string_view folder, std::string_view file)
{
    return file.substr(0, file.rfind('/')).ends_with(folder);
}

inline constexpr int LastRank = 900; // lines from DESCRIBED to the last FIELD, at most
// Each rank derives from the next, so a Rank<3>* converts to a Rank<5>* or a Rank<9>*, and the
// compiler prefers the nearer base, 5. It never converts to a lower rank, which is what lets the
// walk move on.
template <int N> struct Rank : Rank<N + 1> { };
template <> struct Rank<LastRank> { };

struct NoMoreFields { };

// --- options of a field
struct StoredName {
    const char* name;
};
constexpr StoredName storedAs(const char* name)
{
    return {name};
}
inline constexpr FieldFlags notSaved = FieldFlags::NotSaved;
inline constexpr FieldFlags cloudShared = FieldFlags::CloudShared;

// What a FIELD line leaves behind. The rank is kept as a constant so that the walk knows where to
// resume.
template <int N, class Class, class Member> struct FieldDeclaration {
    static constexpr int rank = N;
    const char* name;
    Member Class::* member;
    FieldFlags flags = FieldFlags::None;

    constexpr void apply(StoredName option) { name = option.name; }
    // Flags add up over several options, whereas a stored name replaces the one before it.
    constexpr void apply(FieldFlags option)
    {
        flags = static_cast<FieldFlags>(static_cast<uint8_t>(flags) | static_cast<uint8_t>(option));
    }
};

// N is given by the macro, the rest is deduced from the arguments. An option of a type without an
// apply doesn't compile.
template <int N, class Class, class Member, class... Options>
constexpr auto declareField(const char* name, Member Class::* member, Options... options)
{
    FieldDeclaration<N, Class, Member> declaration{name, member};
    (declaration.apply(options), ...);
    return declaration;
}

// Function is a pointer to a method or to a notice; the overloads of DescribeAccess::add tell them
// apart.
template <int N, class Function> struct MethodDeclaration {
    static constexpr int rank = N;
    const char* name;
    Function function;
};

// Without a base the type is void, which DescribeAccess::build takes to mean none.
template <class... Base> struct DescribedBaseHolder {
    using type = void;
};
template <class Base> struct DescribedBaseHolder<Base> {
    using type = Base;
};
template <class... Base> using DescribedBaseOf = typename DescribedBaseHolder<Base...>::type;

using TypeBuilder = void (*)(Type& type);
void registerType(const std::type_info& type, std::string_view name, TypeBuilder build);

template <class T> void registerDescribed();

// The plain form does nothing and doesn't name registerDescribed, so object files that merely use
// a class needn't instantiate its description. The other form registers the class when its static
// object is constructed.
template <class T, bool Here> struct DescribedHere { };
template <class T> struct DescribedHere<T, true> {
    DescribedHere() { registerDescribed<T>(); }
};

/// Turns "Common = 2" into 2 where an initialiser list is wanted.
struct EnumeratorValue {
    int64_t value;
    template <class Enumeration>
    constexpr explicit EnumeratorValue(Enumeration e)
        : value(static_cast<int64_t>(e))
    {
    }
    // Drops the value on the right: the enumerator already carries it.
    template <class Other> constexpr const EnumeratorValue& operator=(const Other&) const { return *this; }
    constexpr operator int64_t() const { return value; }
};
// Names come from the declaration's text and numbers from the list, so both must have the same
// order; ENUMERATION makes them from the same arguments.
EnumerationNames parseEnumeration(std::string_view declaration, std::initializer_list<int64_t> values);

// The null pointer just selects the overload by its type. It is found in the namespace of the
// enumeration, which is why ENUMERATION has to stand in one.
template <class Enumeration> const EnumerationNames& namesOf()
{
    return enumerationNames(static_cast<Enumeration*>(nullptr));
}
template <class Enumeration> std::string nameOf(Enumeration value)
{
    return namesOf<Enumeration>().nameOf(static_cast<int64_t>(value));
}

} // namespace eng

#include "engine/types/DescribedDetail.h"
