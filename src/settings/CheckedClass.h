#pragma once

#include "engine/types/Type.h"

#include <string>
#include <vector>

namespace Corvane {

using Mistakes = std::vector<std::string>; // "has a price of nothing"

/// What the object's class and its bases know to be wrong with it.
Mistakes MistakesOf(const eng::Type& type, const void* object);

/// Registers mistakes that no type shows, for classes that are no ICheckedSettings: records, parts such as
/// conditions, bases of settings. The check of all settings asks for them wherever such an object stands, and
/// names that line.
template <class T> struct CheckedClass {
    explicit CheckedClass(Mistakes (*check)(const T& object));
};

/// The same for members without which such an object is no use: ids, addresses, texts and lists.
template <class T> struct NeededMembers {
    NeededMembers(std::initializer_list<std::string_view> members);
};

void RegisterCheck(std::type_index type, std::function<Mistakes(const void*)> check);
Mistakes Lacking(const eng::Type& type, const void* object, const std::vector<std::string_view>& members);

template <class T> CheckedClass<T>::CheckedClass(Mistakes (*check)(const T& object))
{
    RegisterCheck(typeid(T), [check](const void* object) { return check(*static_cast<const T*>(object)); });
}

template <class T> NeededMembers<T>::NeededMembers(std::initializer_list<std::string_view> members)
{
    RegisterCheck(typeid(T), [needed = std::vector<std::string_view>(members)](const void* object) {
        return Lacking(eng::typeOf<T>(), object, needed);
    });
}

} // namespace Corvane
