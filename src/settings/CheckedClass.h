#pragma once

#include "engine/types/Type.h"

#include <string>
#include <vector>

namespace Corvane {

using Mistakes = std::vector<std::string>; // "has a price of nothing"

/// What can't work is a mistake. What may be meant is only a hint: it is told, and keeps nobody from playing.
enum class Verdict { Mistake, Hint };

/// What the object's class and its bases know to be wrong with it. Its parts are asked by themselves.
Mistakes MistakesOf(const eng::Type& type, const void* object, Verdict verdict = Verdict::Mistake);
template <class T> Mistakes MistakesOf(const T& object, Verdict verdict = Verdict::Mistake);

/// Registers what no type shows: of settings, of their bases, of records and parts such as conditions, and of
/// components. The check of all data asks for it wherever such an object stands, and names that line.
template <class T> struct CheckedClass {
    explicit CheckedClass(Mistakes (*check)(const T& object), Verdict verdict = Verdict::Mistake);
};

/// The same for members without which such an object is no use: ids, addresses, texts and lists.
template <class T> struct NeededMembers {
    NeededMembers(std::initializer_list<std::string_view> members);
};

/// Members that settings write themselves, though they are "Like" others: two with the same are a mistake.
template <class T> struct OwnMembers {
    OwnMembers(std::initializer_list<std::string_view> members);
};

/// Settings that do nothing by themselves: a hint tells of those that no others name.
template <class T> struct NamedByOthers {
    NamedByOthers();
};

void RegisterCheck(std::type_index type, Verdict verdict, std::function<Mistakes(const void*)> check);
void RegisterOwnMembers(std::type_index type, std::initializer_list<std::string_view> members);
void RegisterNamedByOthers(std::type_index type);
bool MustBeNamed(const eng::Type& type);
std::vector<std::string_view> OwnMembersOf(const eng::Type& type); // with those of its bases
Mistakes Lacking(const eng::Type& type, const void* object, const std::vector<std::string_view>& members);

template <class T> Mistakes MistakesOf(const T& object, Verdict verdict)
{
    if constexpr (std::is_polymorphic_v<T>)
        return MistakesOf(eng::typeOf(object), dynamic_cast<const void*>(&object), verdict);
    else
        return MistakesOf(eng::typeOf<T>(), &object, verdict);
}

template <class T> CheckedClass<T>::CheckedClass(Mistakes (*check)(const T& object), Verdict verdict)
{
    RegisterCheck(
        typeid(T), verdict, [check](const void* object) { return check(*static_cast<const T*>(object)); });
}

template <class T> NeededMembers<T>::NeededMembers(std::initializer_list<std::string_view> members)
{
    RegisterCheck(
        typeid(T), Verdict::Mistake, [needed = std::vector<std::string_view>(members)](const void* object) {
            return Lacking(eng::typeOf<T>(), object, needed);
        });
}

template <class T> OwnMembers<T>::OwnMembers(std::initializer_list<std::string_view> members)
{
    RegisterOwnMembers(typeid(T), members);
}

template <class T> NamedByOthers<T>::NamedByOthers()
{
    RegisterNamedByOthers(typeid(T));
}

} // namespace Corvane
