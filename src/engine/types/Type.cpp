/*
 * Keeps one description per registered C++ class and answers questions about it: its bases,
 * fields, methods, events and heirs. registerType() only notes a name and a builder. The first
 * lookup that reaches a class runs that builder, and later ones get the same Type, so descriptions
 * can be compared by address. Searches by member name climb the chain of bases and move the
 * object's address along at every step.
 */
#include "engine/types/Type.h"

#include "engine/base/Error.h"
#include "engine/types/Described.h"

#include <charconv>
#include <cstdlib>
#include <cxxabi.h>

namespace eng {

namespace {

// `name` is only a view, so the text given to registerType() must outlive the registry.
struct Entry {
    std::string_view name;
    TypeBuilder build = nullptr;
    std::unique_ptr<Type> type;
};

struct Registry {
    std::unordered_map<std::type_index, Entry> byIndex;
    std::unordered_map<std::string_view, std::type_index> byName;
};

Registry& registry()
{
    // Made on the first call, so classes can register from static initialisers in whatever order
    // those run.
    static Registry instance;
    return instance;
}

const Type* built(Entry& entry)
{
    if (!entry.type) {
        // The Type is put in place before its builder runs, so a lookup of the same class from
        // inside the builder finds this one instead of starting a second build.
        entry.type = std::make_unique<Type>();
        entry.build(*entry.type);
    }
    return entry.type.get();
}

/// Describing a class may make its template bases known, which moves the registry about.
void buildAll()
{
    // A rehash invalidates iterators of an unordered_map but not pointers to its elements, so
    // these are gathered before building. If the map grew during a pass, another pass covers the
    // newcomers; built() costs nothing for those already done.
    std::vector<Entry*> entries;
    do {
        entries.clear();
        for (auto& [index, entry] : registry().byIndex)
            entries.push_back(&entry);
        for (Entry* entry : entries)
            built(*entry);
    } while (entries.size() < registry().byIndex.size());
}

} // namespace

void registerType(const std::type_info& type, std::string_view name, TypeBuilder build)
{
    // A second registration of the same class keeps the first entry.
    registry().byIndex.try_emplace(type, Entry{name, build, nullptr});
    const auto [known, isNew] = registry().byName.try_emplace(name, type);
    // Data names classes by their bare names, so two of one name can't be told apart.
    if (!isNew && known->second != type) {
        std::fprintf(stderr, "two described classes are named %s\n", std::string(name).c_str());
        std::abort();
    }
}

void ValueType::copy(void*, const void*) const
{
    throw Error(ErrorKind::Argument, "this kind of value is copied piece by piece");
}

std::string EnumerationNames::nameOf(int64_t value) const
{
    // With two names for one value, the one declared first wins. A value without a name gives its
    // number as text, which valueOf() accepts again.
    for (const auto& [name, known] : entries)
        if (known == value)
            return name;
    return std::to_string(value);
}

int64_t EnumerationNames::valueOf(std::string_view name) const
{
    for (const auto& [known, value] : entries)
        if (known == name)
            return value;
    int64_t number = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    // The whole text must be a number: "12" gives 12, while "12a" stops before the end and falls
    // through to the error, which lists the known names.
    if (!name.empty() && error == std::errc() && end == name.data() + name.size())
        return number;
    std::string all;
    for (const auto& [known, value] : entries)
        all += (all.empty() ? "" : ", ") + known;
    throw Error(ErrorKind::InvalidData, "unknown name \"" + std::string(name) + "\": there are " + all);
}

EnumerationNames parseEnumeration(std::string_view declaration, std::initializer_list<int64_t> values)
{
    EnumerationNames names;
    size_t start = 0;
    // Takes names from the declaration's text and pairs them in order with the values. For "None,
    // Match = 3" with 0 and 3, the first name ends at the comma, the second at the space before
    // "=", giving None 0 and Match 3. An initialiser must hold no comma, since the next name is
    // looked for after the first one.
    for (const int64_t value : values) {
        start = declaration.find_first_not_of(" \n,", start);
        const size_t end = std::min(declaration.find_first_of(" ,=", start), declaration.size());
        names.entries.emplace_back(declaration.substr(start, end - start), value);
        start = std::min(declaration.find(',', end), declaration.size());
    }
    return names;
}

bool Type::isA(const Type& other) const
{
    for (const Type* type = this; type; type = type->base)
        if (type == &other)
            return true;
    return false;
}

void Type::forEachField(void* object, const std::function<void(const Field&, void*)>& call) const
{
    // toBase is needed because the base part may lie at another address than the object, and field
    // offsets count from the part that declares them.
    if (base)
        base->forEachField(toBase(object), call);
    for (const Field& field : fields)
        call(field, object);
}

namespace {

/// Looks through the bases too; `part` becomes the address of the one that has it.
template <class Entry>
const Entry* findIn(std::vector<Entry> Type::* list, const Type& start, std::string_view name, void*& part)
{
    for (const Type* type = &start; type; type = type->base) {
        // The class itself comes before its bases, so its own entry hides a base's of the same
        // name. When nothing is found, `part` has still been moved, to the topmost base.
        for (const Entry& entry : type->*list)
            if (entry.name == name)
                return &entry;
        if (type->base)
            part = type->toBase(part);
    }
    return nullptr;
}

} // namespace

const Field* Type::find(std::string_view fieldName, void*& part) const
{
    return findIn(&Type::fields, *this, fieldName, part);
}

const Method* Type::findMethod(std::string_view methodName, void*& part) const
{
    return findIn(&Type::methods, *this, methodName, part);
}

const Event* Type::findEvent(std::string_view eventName, void*& part) const
{
    return findIn(&Type::events, *this, eventName, part);
}

void* Type::upTo(const Type& target, void* object) const
{
    for (const Type* type = this; type; type = type->base) {
        if (type == &target)
            return object;
        if (type->base)
            object = type->toBase(object);
    }
    throw Error(ErrorKind::Argument, name + " is no " + target.name);
}

const Type* Type::find(std::string_view name)
{
    const auto found = registry().byName.find(name);
    return found == registry().byName.end() ? nullptr : find(found->second);
}

const Type* Type::find(std::type_index index)
{
    const auto found = registry().byIndex.find(index);
    return found == registry().byIndex.end() ? nullptr : built(found->second);
}

const Type& Type::require(std::string_view name, const Type& expectedBase)
{
    const Type* type = find(name);
    if (!type)
        throw Error(ErrorKind::InvalidData, "unknown class \"" + std::string(name) + "\"");
    if (!type->isA(expectedBase))
        throw Error(ErrorKind::InvalidData, type->name + " is no " + expectedBase.name);
    // Checked last, so that callers such as make() can call `make` on the result without a test.
    if (!type->make)
        throw Error(ErrorKind::InvalidData, type->name + " is abstract");
    return *type;
}

const Type& Type::require(std::type_index index)
{
    if (const Type* type = find(index))
        return *type;
    throw Error(ErrorKind::InvalidState, std::string("no DESCRIBED in class ") + index.name());
}

std::vector<const Type*> Type::heirsOf(const Type& base)
{
    // Must come first: entries hold no Type until built, and the loop below reads each one.
    buildAll();
    std::vector<const Type*> heirs;
    for (const auto& [index, entry] : registry().byIndex)
        if (entry.type->make && entry.type->isA(base))
            heirs.push_back(entry.type.get());
    // The map's order is unspecified; sorting by name makes the result repeatable.
    std::sort(heirs.begin(), heirs.end(), [](const Type* a, const Type* b) { return a->name < b->name; });
    return heirs;
}

std::string className(const std::type_info& type)
{
    int status = 0;
    // The demangled text is allocated with malloc, hence std::free. It is null on failure, and the
    // raw name is used then.
    const std::unique_ptr<char, decltype(&std::free)> text(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
    const std::string full = text ? text.get() : type.name();
    // Only colons before the first "<" count, so namespaces in template arguments are kept:
    // "eng::Box<eng::Hue>" becomes "Box<eng::Hue>".
    const size_t colons = full.substr(0, full.find('<')).rfind("::");
    return colons == std::string::npos ? full : full.substr(colons + 2);
}

} // namespace eng
