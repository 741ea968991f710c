#pragma once

#include "framework/DependencyLocator.h"

namespace Corvane {

/// Through it every service, screen, command and condition reaches the rest of the game.
class IContext {
public:
    virtual DependencyLocator& Services() const = 0;
    virtual DependencyLocator& UserData() const = 0; // the saved modules; from OnStart on
    virtual DependencyLocator& Settings() const = 0; // from OnStart on

    // What the caller can't do without; they throw with its name.
    template <class T> T& Service() const { return *Services().Require<T>(); }
    template <class T> const T& Settings() const { return *Settings().Require<T>(); }
    template <class T> T& UserData() const { return *UserData().Require<T>(); }

protected:
    ~IContext() = default;
};

/// Knows the context of the scene that is shown now.
class IContextProvider : public virtual Locatable {
public:
    virtual IContext* GetCurrentSceneContext() const = 0;
};

} // namespace Corvane
