#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

namespace Corvane {

/// How much a device can do.
ENUMERATION(PerformanceDetails, Low = 0, Medium = 1, High = 2, NotSet = 999)

class IPerformanceChangeListener {
public:
    virtual void OnPerformanceChange(PerformanceDetails details) = 0;

protected:
    ~IPerformanceChangeListener() = default;
};

class IPerformanceService : public virtual Locatable {
public:
    static inline IPerformanceService* Current = nullptr; // for components, which have no context
    virtual PerformanceDetails Details() const = 0;
    /// What the player wants on this device, from now on; NotSet: what its memory tells.
    virtual PerformanceDetails ChosenDetails() const = 0;
    virtual void ChooseDetails(PerformanceDetails details) = 0;
    /// Gives the system back what isn't used, on devices up to the given ones; a second call while one runs
    /// does nothing.
    virtual eng::Task<> CleanUpMemory(PerformanceDetails onlyForDetailsOrLower) = 0;
    virtual void Register(IPerformanceChangeListener& listener) = 0; // it is told the present details at once
    virtual void UnRegister(IPerformanceChangeListener& listener) = 0;
};

} // namespace Corvane
