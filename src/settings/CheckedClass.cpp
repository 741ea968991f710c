/*
 * Keeps a registry, by class, of checks and of facts that the type descriptions lack, and answers
 * questions about an object by walking from its type up through the bases. Registration fills the
 * registry, mostly from static objects, and the queries only read it. What is registered for a
 * base therefore holds for its heirs too.
 */
#include "settings/CheckedClass.h"

#include "engine/base/Error.h"

#include <unordered_map>

namespace Corvane {

namespace {

struct KnownClass {
    std::vector<std::pair<Verdict, std::function<Mistakes(const void*)>>> Checks;
    std::vector<std::string_view> OwnMembers;
    bool IsNamedByOthers = false;
};

std::unordered_map<std::type_index, KnownClass>& All()
{
    static std::unordered_map<std::type_index, KnownClass>
        all; // on first use: classes register before main()
    return all;
}

bool IsEmpty(const eng::ValueType& type, const void* value)
{
    // Only texts and lists can be empty. A needed member of another kind throws when an object is
    // checked, not when it is registered.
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

void RegisterCheck(std::type_index type, Verdict verdict, std::function<Mistakes(const void*)> check)
{
    All()[type].Checks.emplace_back(verdict, std::move(check));
}

void RegisterOwnMembers(std::type_index type, std::initializer_list<std::string_view> members)
{
    // Replaces an earlier list for the same class, while checks add up. The names are views, so
    // their characters must outlive the registry, as literals do.
    All()[type].OwnMembers = members;
}

void RegisterNamedByOthers(std::type_index type)
{
    All()[type].IsNamedByOthers = true;
}

bool MustBeNamed(const eng::Type& type)
{
    // One marked base is enough, and an heir can't take the mark back.
    for (const eng::Type* part = &type; part; part = part->base)
        if (const auto known = All().find(part->index); known != All().end() && known->second.IsNamedByOthers)
            return true;
    return false;
}

Mistakes MistakesOf(const eng::Type& type, const void* object, Verdict verdict)
{
    Mistakes mistakes;
    // Mistakes of the most derived class come first, then those of its bases; within a class they
    // keep the order of registration.
    for (const eng::Type* part = &type; part; part = part->base) {
        const auto known = All().find(part->index);
        if (known == All().end())
            continue;
        // A check casts its pointer to the class it was registered for, so it must get the address
        // of that base part, which can differ from the object's own.
        for (const auto& [weight, check] : known->second.Checks)
            if (weight == verdict)
                for (const std::string& mistake : check(type.upTo(*part, const_cast<void*>(object))))
                    mistakes.push_back(mistake);
    }
    return mistakes;
}

std::vector<std::string_view> OwnMembersOf(const eng::Type& type)
{
    std::vector<std::string_view> members;
    // Finds classes without an entry by find, not by [], so that asking adds nothing to the
    // registry.
    for (const eng::Type* part = &type; part; part = part->base)
        if (const auto known = All().find(part->index); known != All().end())
            members.insert(members.end(), known->second.OwnMembers.begin(), known->second.OwnMembers.end());
    return members;
}

Mistakes Lacking(const eng::Type& type, const void* object, const std::vector<std::string_view>& members)
{
    Mistakes mistakes;
    for (const std::string_view member : members) {
        void* part = const_cast<void*>(object);
        const eng::Field* field = type.find(member, part);
        if (!field)
            throw eng::Error(eng::ErrorKind::Argument, type.name + " has no member " + std::string(member));
        // A text member "Title" that holds "" gives "has no Title". An unknown name has thrown
        // above, so a misspelt registration doesn't pass as a mistake in the data.
        if (IsEmpty(field->type(), field->in(part)))
            mistakes.push_back("has no " + std::string(member));
    }
    return mistakes;
}

} // namespace Corvane
