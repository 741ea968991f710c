#include "settings/CheckedClass.h"

#include "engine/base/Error.h"

#include <unordered_map>

namespace Corvane {

namespace {

using Checks = std::unordered_multimap<std::type_index, std::function<Mistakes(const void*)>>;

Checks& All()
{
    static Checks all; // on first use: classes register before main()
    return all;
}

bool IsEmpty(const eng::ValueType& type, const void* value)
{
    switch (type.kind) {
    case eng::ValueType::Kind::Text:
        return static_cast<const eng::TextValue&>(type).get(value).empty();
    case eng::ValueType::Kind::List:
        return static_cast<const eng::ListValue&>(type).size(value) == 0;
    default:
        throw eng::Error(eng::ErrorKind::Argument, "such a member is never empty");
    }
}

} // namespace

void RegisterCheck(std::type_index type, std::function<Mistakes(const void*)> check)
{
    All().emplace(type, std::move(check));
}

Mistakes MistakesOf(const eng::Type& type, const void* object)
{
    Mistakes mistakes;
    for (const eng::Type* part = &type; part; part = part->base) {
        const auto [first, last] = All().equal_range(part->index);
        for (auto check = first; check != last; ++check)
            for (const std::string& mistake : check->second(type.upTo(*part, const_cast<void*>(object))))
                mistakes.push_back(mistake);
    }
    return mistakes;
}

Mistakes Lacking(const eng::Type& type, const void* object, const std::vector<std::string_view>& members)
{
    Mistakes mistakes;
    for (const std::string_view member : members) {
        void* part = const_cast<void*>(object);
        const eng::Field* field = type.find(member, part);
        if (!field)
            throw eng::Error(eng::ErrorKind::Argument, type.name + " has no member " + std::string(member));
        if (IsEmpty(field->type(), field->in(part)))
            mistakes.push_back("has no " + std::string(member));
    }
    return mistakes;
}

} // namespace Corvane
