#pragma once

#include "core/Lifecycle.h"
#include "framework/DependencyLocator.h"
#include "framework/ServiceFactory.h"
#include "framework/SlowUpdates.h"

#include <functional>

namespace Corvane {

class IActivate;
class ICrashService;

/// Owns the services of one scope (the game or a scene), finds them by type and drives them through their
/// lives, each phase in the order of registration. What one service fails in is reported, and the others go
/// on; one that fails before or while it starts is found and called no more.
class DependencyManager : public DependencyLocator {
public:
    enum class Diagnostics { Off, ReportSlowStarts };
    explicit DependencyManager(IContext& context, Diagnostics diagnostics = Diagnostics::Off);
    virtual ~DependencyManager();

    void Register(ServiceFactory services);
    using DependencyLocator::Register; // found, but not driven: a scene shows the game's services so
    void SetCrashService(ICrashService* crashService) { m_CrashService = crashService; }

    eng::Task<> Initialize();
    eng::Task<> Start();
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery);
    void Activate();
    void OnUpdate(float time);
    void OnLateUpdate(float time);
    void DeActivate();
    void Finish();
    void DeInitialize();

    bool IsInitialized() const { return m_Initialized; }
    bool IsStarted() const { return m_Started; }
    bool IsActivated() const { return m_Activated; }

protected:
    /// For managers that sort services into lists of their own.
    virtual void OnDependencyInitialize(Locatable& dependency) { static_cast<void>(dependency); }
    virtual void OnDeInitialize() { }

    void Report(const std::exception_ptr& failure, std::string_view step, const Locatable& service) const;
    /// Calls one service, unless it was given up; a failure is reported under the step's name. False if it
    /// failed.
    bool Guard(std::string_view step, const Locatable& service, const std::function<void()>& call) const;

private:
    struct Startable;
    void GiveUp(Locatable& service);
    bool IsGivenUp(const Locatable& service) const;
    eng::Task<> Begin(std::string step, Locatable& service, std::function<eng::Task<>()> call);
    eng::Task<> SetUp(IActivate& service, const DependencyLocator& dataDelivery);
    eng::Task<> StartOne(Startable& item);
    void ReportSlowStarts();

    IContext& m_Context;
    ICrashService* m_CrashService = nullptr;
    bool m_EnableDiagnostics;
    std::vector<ServiceFactory::Entry> m_Dependencies;
    std::vector<const Locatable*> m_GivenUp; // they failed before or while they started

    std::vector<IInitializeWithContext*> m_Initializable;
    std::vector<IInitializeWithContextAsync*> m_InitializeAsync;
    std::vector<IBeforeServiceStartAsync*> m_BeforeStart;
    std::vector<Startable> m_Starteable;
    std::vector<IUpdateable*> m_Updateable;
    std::vector<ILateUpdateable*> m_LateUpdateable;
    std::vector<IActivate*> m_Activate;
    SlowUpdates m_SlowUpdates;

    bool m_InitRunning = false;
    bool m_Initialized = false;
    bool m_Started = false;
    bool m_Activated = false;
};

} // namespace Corvane
