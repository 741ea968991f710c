#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

#include <optional>
#include <string>
#include <vector>

namespace Corvane {

ENUMERATION(AgeAssuranceStatus, Success, Unavailable, Cancelled, Declined, TimedOut)

/// Years, both included. A missing end is open.
struct AgeRange {
    std::optional<int> Min, Max;

    bool IsSound() const
    {
        return (Min || Max) && Min.value_or(0) >= 0 && Max.value_or(999) >= Min.value_or(0);
    }
    bool IsFrom(int age) const { return Min && *Min >= age; }
    bool IsBelow(int age) const { return Max && *Max < age; }
};

struct AgeAssuranceResult {
    AgeAssuranceStatus Status = AgeAssuranceStatus::Unavailable;
    std::optional<AgeRange> Range{};
    std::string Reason{}; // why there is none
};

/// The platform, which may know how old its user is, and may ask him whether the game may know it.
class IAgeBridge : public virtual Locatable {
public:
    /// In which of the ranges between these ages. The platform may never answer.
    virtual eng::Task<AgeAssuranceResult> RequestAgeRange(std::vector<int> ageGates) = 0;
};

/// What the platform has said in this run of the game.
class IAgeAssuranceService : public virtual Locatable {
public:
    virtual const AgeAssuranceResult& LastResult() const = 0;
};

} // namespace Corvane
