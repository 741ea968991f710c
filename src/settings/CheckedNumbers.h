#pragma once

#include "engine/types/Type.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace Corvane {

/// What a number of settings can be. Only those count that somebody has changed: -1 by default means "none".
enum class NumberRange {
    NotNegative, // unless its class says otherwise
    Positive, // more than 0
    Share, // 0 to 1
    AnySign,
};

/// Registers the range of members, in a list that of each number.
template <class T> struct CheckedNumbers {
    CheckedNumbers(NumberRange range, std::initializer_list<std::string_view> members);
};
void RegisterRange(std::type_index type, std::string_view member, NumberRange range);

/// Finds numbers out of their range.
class NumberCheck {
public:
    struct Mistake {
        std::string Member, Text; // "is 40: it is a share, from 0 to 1"
    };
    std::vector<Mistake> MistakesIn(const eng::TypedObject& object); // not in its parts

private:
    std::optional<double> DefaultOf(const eng::Type& type, const eng::Type& part, const eng::Field& field);

    std::unordered_map<const eng::Type*, std::shared_ptr<void>> m_Fresh; // as their classes make them
};

template <class T>
CheckedNumbers<T>::CheckedNumbers(NumberRange range, std::initializer_list<std::string_view> members)
{
    for (const std::string_view member : members)
        RegisterRange(typeid(T), member, range);
}

} // namespace Corvane
