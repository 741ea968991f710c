#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

// What a service may implement. Its dependency manager drives it through these in the order of registration:
// Initialize, OnBeforeStart, OnStart, then the updates, and OnFinish and DeInitialize at the end. A failure
// stays with the service that had it.
namespace Corvane {

class IContext;

/// Settings and saved data don't exist yet, and no other service has started.
class IInitializeWithContext : public virtual Locatable {
public:
    virtual void Initialize(IContext& context) { static_cast<void>(context); }
    virtual void DeInitialize() { }
};

class IInitializeWithContextAsync : public virtual Locatable {
public:
    virtual eng::Task<> InitializeAsync(IContext& context) = 0;
    virtual void DeInitializeAsync() { }
};

/// Work that must be finished before any service starts.
class IBeforeServiceStartAsync : public virtual Locatable {
public:
    virtual eng::Task<> OnBeforeStart(IContext& context) = 0;
};

/// Reads its settings and saved data.
class IStarteableWithContext : public virtual Locatable {
public:
    virtual void OnStart(IContext& context) { static_cast<void>(context); }
    virtual void OnFinish(IContext& context) { static_cast<void>(context); }
};

class IStarteableWithContextAsync : public virtual Locatable {
public:
    virtual eng::Task<> OnStartAsync(IContext& context) = 0;
    virtual void OnFinishAsync(IContext& context) { static_cast<void>(context); }
};

class IUpdateable : public virtual Locatable {
public:
    virtual void OnUpdate(float time) = 0; // seconds since the last frame
};

class ILateUpdateable : public virtual Locatable {
public:
    virtual void OnLateUpdate(float time) = 0;
};

/// About once a second, spread over the frames; in pauses, too.
class ISlowUpdate : public virtual Locatable {
public:
    virtual void OnSlowUpdate(float time) = 0; // real seconds since its last tick
};

} // namespace Corvane
