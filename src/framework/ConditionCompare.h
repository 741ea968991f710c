#pragma once

#include "engine/types/Described.h"

#include <cmath>

namespace Corvane {

ENUMERATION(ConditionCompare, Equal, Smaller, Bigger, SmallerEqual, BiggerEqual)

/// Whether the live value stands in that relation to the configured one. Floats are equal when they differ by
/// less than `precision`.
template <class Value>
bool Compare(ConditionCompare condition, Value compareValue, Value baseValue, Value precision = {})
{
    switch (condition) {
    case ConditionCompare::Equal:
        if constexpr (std::is_floating_point_v<Value>)
            return std::abs(compareValue - baseValue) < precision;
        else
            return compareValue == baseValue;
    case ConditionCompare::Smaller:
        return compareValue < baseValue;
    case ConditionCompare::Bigger:
        return compareValue > baseValue;
    case ConditionCompare::SmallerEqual:
        return compareValue <= baseValue;
    case ConditionCompare::BiggerEqual:
        return compareValue >= baseValue;
    }
    return false;
}

} // namespace Corvane
