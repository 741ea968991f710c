#pragma once

#include "engine/types/Type.h"

#include <string>
#include <vector>

namespace Corvane {

using Mistakes = std::vector<std::string>; // "has a price of nothing"

/// What the object's class and its bases know to be wrong with it. Its parts are asked by themselves.
Mistakes MistakesOf(const eng::Type& type, const void* object);
template <class T> Mistakes MistakesOf(const T& object);

/// Registers mistakes that no type shows: of settings, of their bases, and of records and parts such as
/// conditions. The check of all settings asks for them wherever such an object stands, and names that line.
template <class T> struct CheckedClass {
    explicit CheckedClass(Mistakes (*check)(const T& object));
};

/// The same for members without which such an object is no use: ids, addresses, texts and lists.
template <class T> struct NeededMembers {
    NeededMembers(std::initializer_list<std::string_view> members);
};

void RegisterCheck(std::type_index type, std::function<Mistakes(const void*)> check);
Mistakes Lacking(const eng::Type& type, const void* object, const std::vector<std::string_view>& members);

template <class T> Mistakes MistakesOf(const T& object)
{
    if constexpr (std::is_polymorphic_v<T>)
        return MistakesOf(eng::typeOf(object), dynamic_cast<const void*>(&object));
    else
        return MistakesOf(eng::typeOf<T>(), &object);
}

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
