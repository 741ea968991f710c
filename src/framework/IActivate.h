#pragma once

#include "engine/tasks/Task.h"
#include "framework/IContext.h"

namespace Corvane {

/// Takes part in switching a scope (the game, a scene) on and off.
class IActivate : public virtual Locatable {
public:
    virtual eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery)
    {
        static_cast<void>(dataDelivery);
        return eng::finished();
    }
    virtual void Activate() = 0;
    virtual void DeActivate() { }
};

} // namespace Corvane
