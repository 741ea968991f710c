#include "settings/CheckedClass.h"

#include <unordered_map>

namespace Corvane {

namespace {

using Checks = std::unordered_map<std::type_index, std::function<Mistakes(const void*)>>;

Checks& All()
{
    static Checks all; // on first use: classes register before main()
    return all;
}

} // namespace

void RegisterCheck(std::type_index type, std::function<Mistakes(const void*)> check)
{
    All().emplace(type, std::move(check));
}

Mistakes MistakesOf(const eng::Type& type, const void* object)
{
    Mistakes mistakes;
    for (const eng::Type* part = &type; part; part = part->base)
        if (const auto check = All().find(part->index); check != All().end())
            for (const std::string& mistake : check->second(type.upTo(*part, const_cast<void*>(object))))
                mistakes.push_back(mistake);
    return mistakes;
}

} // namespace Corvane
