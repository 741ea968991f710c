#pragma once

#include "framework/IContext.h"

namespace Corvane {

/// Asks for the rest of the game at the moment it needs it:
///
///     Service<ICastleService>().Open(stage);
///     Settings<MasonSetting>().MinimumPrice      // an object of the settings, or one of their collections
///     UserData<WallData>().Stone                 // a saved module
///     Services().Get<IFeelAction>()              // may be missing: test for none
///
/// The first three throw with the name of what is missing; so does a service that failed to start. Whoever
/// drives the object gives it its context, before its first hook. What runs every frame keeps pointers.
class UsesContext : public virtual Locatable {
public:
    void SetContext(IContext& context) { m_Context = &context; }

protected:
    template <class T> T& Service() const { return Context().Service<T>(); }
    template <class T> const T& Settings() const { return Context().Settings<T>(); }
    template <class T> T& UserData() const { return Context().UserData<T>(); }
    DependencyLocator& Services() const { return Context().Services(); }
    IContext& Context() const { return *m_Context; }
    bool HasContext() const { return m_Context != nullptr; } // not yet in a template that is only looked at

private:
    IContext* m_Context = nullptr;
};

} // namespace Corvane
