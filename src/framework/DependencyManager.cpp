/*
 * Takes services over from a ServiceFactory and sorts them by the lifecycle interfaces they
 * implement. Initialize fills the lists that the later phases walk; a full life then runs through
 * Start, SetupBeforeActivate, Activate, the updates, DeActivate, Finish and DeInitialize, gated by
 * m_Initialized, m_Started and m_Activated. Plain calls go through Guard and the first
 * asynchronous steps through Begin, which both turn exceptions into reports. A service that is
 * given up stays in the lists and is skipped when its turn comes.
 */
#include "framework/DependencyManager.h"

#include "core/Clockwork.h"
#include "core/ICrashService.h"
#include "core/ServiceDiagnosticsSnapshot.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Join.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"

#include <cmath>

namespace Corvane {

// One service that takes part in Start, with either or both start interfaces. Its task is kept
// here so that ReportSlowStarts can see which service is still pending.
struct DependencyManager::Startable {
    Locatable* Service = nullptr;
    IStarteableWithContext* Sync = nullptr;
    IStarteableWithContextAsync* Async = nullptr;
    double StartTime = 0;
    bool WasReported = false;
    eng::Task<> Task;
};

namespace {

[[noreturn]] void Refuse(const std::string& reason)
{
    throw eng::Error(
        eng::ErrorKind::InvalidState, reason + " in scene " + eng::Scenes::current().active().name());
}

} // namespace

DependencyManager::DependencyManager(IContext& context, Diagnostics diagnostics)
    : m_Context(context)
    , m_EnableDiagnostics(diagnostics == Diagnostics::ReportSlowStarts)
{
}

DependencyManager::~DependencyManager()
{
    // Popping from the back fixes the order of destruction, which the vector's own destructor
    // doesn't promise.
    while (!m_Dependencies.empty()) // later ones lean on earlier ones
        m_Dependencies.pop_back();
}

void DependencyManager::Register(ServiceFactory services)
{
    // The locator gets the plain pointer while the entry keeps the ownership, if there is any.
    // Services added after Initialize has counted them are found, but not driven by that run.
    for (auto& entry : services.Services) {
        DependencyLocator::Register(*entry.Service);
        m_Dependencies.push_back(std::move(entry));
    }
}

void DependencyManager::Report(
    const std::exception_ptr& failure, std::string_view step, const Locatable& service) const
{
    if (eng::isCancelled(failure))
        return; // the program ends, or the service itself wanted it
    // The report goes to the crash service when one is set, otherwise to the engine's log.
    const auto report = FailureOf(std::string(step) + " of " + eng::className(service) + " failed", failure);
    if (m_CrashService)
        m_CrashService->LogException(report);
    else
        eng::logException(report);
}

// Runs a synchronous step and keeps its exception from reaching the caller's loop. False also
// comes back for a service already given up, and for a cancelled call, although Report stays
// silent about that one.
bool DependencyManager::Guard(
    std::string_view step, const Locatable& service, const std::function<void()>& call) const
{
    if (IsGivenUp(service))
        return false;
    try {
        call();
        return true;
    } catch (...) {
        Report(std::current_exception(), step, service);
        return false;
    }
}

// Takes the service out of the look-ups only. Its entry in m_Dependencies remains, so an owned
// object lives on until the manager is destroyed and the raw pointers in the phase lists stay
// valid.
void DependencyManager::GiveUp(Locatable& service)
{
    Unregister(service);
    m_GivenUp.push_back(&service);
}

bool DependencyManager::IsGivenUp(const Locatable& service) const
{
    return std::find(m_GivenUp.begin(), m_GivenUp.end(), &service) != m_GivenUp.end();
}

/// One of a service's first steps: without them it would answer from nothing, so a failure gives it up.
eng::Task<> DependencyManager::Begin(std::string step, Locatable& service, std::function<eng::Task<>()> call)
{
    if (IsGivenUp(service))
        co_return;
    try {
        // The step's name and the call are parameters by value, so they live in the coroutine's
        // frame while it is suspended. The service is a reference and must outlive the task.
        co_await call();
    } catch (...) {
        Report(std::current_exception(), step, service);
        GiveUp(service);
    }
}

eng::Task<> DependencyManager::Initialize()
{
    m_InitRunning = true;
    std::vector<eng::Task<>> running;
    // The count is taken once and entries are reached by index, so a service that registers others
    // from its own Initialize doesn't upset the loop when the vector grows.
    const size_t count = m_Dependencies.size();
    for (size_t i = 0; i < count; ++i) {
        Locatable& service = *m_Dependencies[i].Service;
        // The context comes first, so that a service can already use it in its Initialize.
        if (auto* asking = dynamic_cast<UsesContext*>(&service))
            asking->SetContext(m_Context);
        if (auto* initializable = dynamic_cast<IInitializeWithContext*>(&service)) {
            if (!Guard("Initialize", service, [&] { initializable->Initialize(m_Context); }))
                GiveUp(service);
            m_Initializable.push_back(initializable);
        }
        // If the synchronous Initialize has just failed, Begin finds the service given up and
        // InitializeAsync isn't called.
        if (auto* async = dynamic_cast<IInitializeWithContextAsync*>(&service)) {
            running.push_back(
                Begin("Initialize", service, [this, async] { return async->InitializeAsync(m_Context); }));
            m_InitializeAsync.push_back(async);
        }
        if (auto* beforeStart = dynamic_cast<IBeforeServiceStartAsync*>(&service))
            m_BeforeStart.push_back(beforeStart);
        Startable startable{&service, dynamic_cast<IStarteableWithContext*>(&service),
            dynamic_cast<IStarteableWithContextAsync*>(&service), 0, false, {}};
        if (startable.Sync || startable.Async)
            m_Starteable.push_back(std::move(startable));
        if (auto* updateable = dynamic_cast<IUpdateable*>(&service))
            m_Updateable.push_back(updateable);
        if (auto* lateUpdateable = dynamic_cast<ILateUpdateable*>(&service))
            m_LateUpdateable.push_back(lateUpdateable);
        if (auto* slowUpdate = dynamic_cast<ISlowUpdate*>(&service))
            m_SlowUpdates.Add(*slowUpdate);
        if (auto* activate = dynamic_cast<IActivate*>(&service))
            m_Activate.push_back(activate);
        // Reached for a service that was just given up too; overrides that call it should go
        // through Guard, which leaves it out.
        OnDependencyInitialize(service);
    }
    // Begin has already handled the failures of single services, so one of them doesn't keep the
    // manager from becoming initialized.
    co_await eng::all(std::move(running));
    m_Initialized = true;
    m_InitRunning = false;
}

// The synchronous part runs first; if it throws, the asynchronous part is skipped and Begin gives
// the service up.
eng::Task<> DependencyManager::StartOne(Startable& item)
{
    if (item.Sync)
        item.Sync->OnStart(m_Context);
    if (item.Async)
        co_await item.Async->OnStartAsync(m_Context);
}

eng::Task<> DependencyManager::Start()
{
    if (!m_Initialized)
        Refuse("Start is called too early!!! Wait for Init to finish!!!");
    std::vector<eng::Task<>> running;
    for (IBeforeServiceStartAsync* service : m_BeforeStart)
        running.push_back(
            Begin("OnBeforeStart", *service, [this, service] { return service->OnBeforeStart(m_Context); }));
    // Every OnBeforeStart has to end before the first OnStart is called.
    co_await eng::all(std::move(running));

    for (Startable& item : m_Starteable) {
        item.StartTime = eng::sinceStart();
        item.WasReported = false;
        // The call refers to the item inside m_Starteable, so that vector mustn't grow or be
        // cleared while a start is pending.
        item.Task = Begin("OnStart", *item.Service, [this, &item] { return StartOne(item); });
    }
    // Slow starts are looked for whenever the condition is checked. A failed start ends its task
    // as well, so it doesn't hold up the others.
    co_await eng::until([this] {
        ReportSlowStarts();
        return std::none_of(m_Starteable.begin(), m_Starteable.end(),
            [](const Startable& item) { return item.Task.pending(); });
    });
    m_Started = true;
}

void DependencyManager::ReportSlowStarts()
{
    if (!m_EnableDiagnostics)
        return;
    for (Startable& item : m_Starteable) {
        constexpr double NormalTime = 3; // seconds
        const double elapsed = eng::sinceStart() - item.StartTime;
        // Reports a service once per Start, and only while it is still pending after more than
        // three seconds.
        if (!item.Task.pending() || item.WasReported || elapsed <= NormalTime)
            continue;
        item.WasReported = true;
        ServiceDiagnosticsSnapshot snapshot{eng::className(*item.Service), "notStarted", "good", {}};
        // Rounds to tenths and drops a zero after the point: 3.27 seconds give 33 tenths and
        // "3.3", 4.02 give 40 and "4".
        const auto tenths = static_cast<long>(std::lround(elapsed * 10));
        const std::string seconds = std::to_string(tenths / 10);
        snapshot.State.emplace_back(
            "start_duration", tenths % 10 ? seconds + "." + std::to_string(tenths % 10) : seconds);
        snapshot.State.emplace_back("service_phase", "start");
        if (m_CrashService)
            m_CrashService->LogService(snapshot);
    }
}

// Unlike in Begin, a failure here is reported without giving the service up, so Activate is still
// called on it.
eng::Task<> DependencyManager::SetUp(IActivate& service, const DependencyLocator& dataDelivery)
{
    if (IsGivenUp(service))
        co_return;
    try {
        co_await service.SetupBeforeActivate(dataDelivery);
    } catch (...) {
        Report(std::current_exception(), "SetupBeforeActivate", service);
    }
}

eng::Task<> DependencyManager::SetupBeforeActivate(const DependencyLocator& dataDelivery)
{
    if (m_Activated)
        Refuse("Multiple Activate call on already Activated manager!!! Call only once or call DeActivate!!!");
    std::vector<eng::Task<>> running;
    for (IActivate* service : m_Activate)
        running.push_back(SetUp(*service, dataDelivery));
    co_await eng::all(std::move(running));
}

void DependencyManager::Activate()
{
    if (m_Activated)
        Refuse("Multiple Activate call on already Activated manager!!! Call only once or call DeActivate!!!");
    for (IActivate* service : m_Activate)
        Guard("Activate", *service, [service] { service->Activate(); });
    // Set even if some services failed to activate; those get their DeActivate later like the
    // rest.
    m_Activated = true;
}

void DependencyManager::OnUpdate(float time)
{
    if (!m_Started)
        return;
    // The size is read anew each round: if a service calls DeInitialize, the list is cleared and
    // the loop ends, where a range-based loop would go on with invalid iterators.
    for (size_t i = 0; i < m_Updateable.size(); ++i) { // one of them may end this scope
        IUpdateable* service = m_Updateable[i];
        Guard("OnUpdate", *service, [service, time] { service->OnUpdate(time); });
    }
    // Slow updates run on real frame time, not on the time passed in. Each frame serves a fifth of
    // those waiting, but at least one: of 10 waiting, 2 have their turn, then 1 of the remaining
    // 8.
    m_SlowUpdates.Advance(eng::realFrameTime(), [this](ISlowUpdate& service, float passed) {
        const Clockwork change;
        Guard("OnSlowUpdate", service, [&service, passed] { service.OnSlowUpdate(passed); });
    });
}

void DependencyManager::OnLateUpdate(float time)
{
    if (!m_Started)
        return;
    for (size_t i = 0; i < m_LateUpdateable.size(); ++i) {
        ILateUpdateable* service = m_LateUpdateable[i];
        Guard("OnLateUpdate", *service, [service, time] { service->OnLateUpdate(time); });
    }
}

void DependencyManager::DeActivate()
{
    if (!m_Activated)
        Refuse("DeActivate on a manager that is not activated - never activated, or already deactivated!!!");
    for (IActivate* service : m_Activate)
        Guard("DeActivate", *service, [service] { service->DeActivate(); });
    m_Activated = false;
}

void DependencyManager::Finish()
{
    if (!m_Initialized || !m_Started)
        Refuse("Finish is called too early!!! Wait for Init and Start to finish!!!");
    // Both calls share one Guard, so an OnFinish that throws also skips OnFinishAsync for that
    // service.
    for (const Startable& item : m_Starteable)
        Guard("OnFinish", *item.Service, [&] {
            if (item.Sync)
                item.Sync->OnFinish(m_Context);
            if (item.Async)
                item.Async->OnFinishAsync(m_Context);
        });
    m_Started = false;
}

void DependencyManager::DeInitialize()
{
    // Checked before m_Initialized, which is still false during a first Initialize and would lead
    // to the wrong message.
    if (m_InitRunning)
        Refuse("Was not fully Initialized!!! Wait for init to finish!!!");
    if (!m_Initialized)
        Refuse("You are destroying before Initialize!!!");
    // Cleared before the services are called, so a nested DeInitialize or Start from one of them
    // is refused.
    m_Initialized = false;
    for (IInitializeWithContext* service : m_Initializable)
        Guard("DeInitialize", *service, [service] { service->DeInitialize(); });
    for (IInitializeWithContextAsync* service : m_InitializeAsync)
        Guard("DeInitialize", *service, [service] { service->DeInitializeAsync(); });
    // The services stay, and stay findable: others may still ask for them while the scope is taken down.
    m_Initializable.clear();
    // Initialize appends to these lists; left filled, they would make a second run drive the same
    // services twice.
    m_InitializeAsync.clear();
    m_BeforeStart.clear();
    m_Starteable.clear();
    m_Updateable.clear();
    m_LateUpdateable.clear();
    m_Activate.clear();
    m_SlowUpdates.Clear();
    OnDeInitialize();
}

} // namespace Corvane
