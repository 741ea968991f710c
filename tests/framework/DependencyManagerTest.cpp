/*
 * Takes the dependency managers through their phases with small fake services and checks which
 * callbacks run, in which order and how often. Services go from a ServiceFactory into Register;
 * Initialize and Start then return tasks that need the engine to advance before they finish.
 * Updates follow, and DeActivate, Finish and DeInitialize take everything down. The fakes append
 * their steps to one shared string, which has to be cleared before a test compares it.
 */
#include "framework/DependencyManager.h"

#include "Allocations.h"
#include "core/ICrashService.h"
#include "core/ServiceDiagnosticsSnapshot.h"
#include "engine/app/Engine.h"
#include "framework/Context.h"
#include "framework/GameDependencyManager.h"
#include "framework/IActivate.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

std::string s_Seen;

class Early final : public IInitializeWithContext, public IStarteableWithContext, public IUpdateable {
    void Initialize(IContext&) override { s_Seen += "early.initialize "; }
    void OnStart(IContext&) override { s_Seen += "early.start "; }
    void OnUpdate(float) override { s_Seen += "early.update "; }
    void OnFinish(IContext&) override { s_Seen += "early.finish "; }
    void DeInitialize() override { s_Seen += "early.deinitialize "; }
};

// Starts a quarter of a second late and throws at each slow update, so a growing count proves that
// the manager keeps calling a service whose slow update fails.
class Slow final : public IStarteableWithContextAsync, public IActivate, public ISlowUpdate {
public:
    int Ticks = 0;
    float Heard = 0; // seconds

private:
    eng::Task<> OnStartAsync(IContext&) override
    {
        co_await eng::delay(0.25);
        s_Seen += "slow.start ";
    }
    void Activate() override { s_Seen += "slow.activate "; }
    void OnSlowUpdate(float time) override
    {
        // Both are counted before the throw, or failed ticks would go unnoticed.
        ++Ticks;
        Heard += time;
        throw eng::Error(eng::ErrorKind::InvalidState, "this one always fails");
    }
};

// Takes part in every phase the tests go through and throws in the one step it is told. With a
// name that matches no step it would run through without failing.
class Broken final : public IInitializeWithContext,
                     public IInitializeWithContextAsync,
                     public IBeforeServiceStartAsync,
                     public IStarteableWithContext,
                     public IStarteableWithContextAsync,
                     public IUpdateable,
                     public ILateUpdateable,
                     public ISlowUpdate,
                     public IActivate,
                     public IGameState {
public:
    explicit Broken(std::string where)
        : m_Where(std::move(where))
    {
    }

private:
    void Initialize(IContext&) override { Step("Initialize"); }
    void DeInitialize() override { Step("DeInitialize"); }
    eng::Task<> InitializeAsync(IContext&) override { return StepLater("InitializeAsync"); }
    void DeInitializeAsync() override { Step("DeInitializeAsync"); }
    eng::Task<> OnBeforeStart(IContext&) override { return StepLater("OnBeforeStart"); }
    void OnStart(IContext&) override { Step("OnStart"); }
    void OnFinish(IContext&) override { Step("OnFinish"); }
    eng::Task<> OnStartAsync(IContext&) override { return StepLater("OnStartAsync"); }
    void OnFinishAsync(IContext&) override { Step("OnFinishAsync"); }
    void OnUpdate(float) override { Step("OnUpdate"); }
    void OnLateUpdate(float) override { Step("OnLateUpdate"); }
    void OnSlowUpdate(float) override { Step("OnSlowUpdate"); }
    void Activate() override { Step("Activate"); }
    void DeActivate() override { Step("DeActivate"); }
    void GameStarted() override { Step("GameStarted"); }

    void Step(const std::string& name)
    {
        // Written before the throw, so the failing step is the last one in the log.
        s_Seen += name + " ";
        if (name == m_Where)
            throw eng::Error(eng::ErrorKind::InvalidState, "broken");
    }
    // Fails only after a wait, so the error arrives through the task and not from the call. The
    // name is taken by value because the coroutine still needs it after the delay, when a caller's
    // temporary would be gone.
    eng::Task<> StepLater(std::string name)
    {
        co_await eng::delay(0.1);
        Step(name);
    }

    std::string m_Where; // the step that fails
};

struct DependencyManagerTest : testing::Test {
    // The order matters: the manager is built with the context, so the context must come before it
    // and outlive it.
    eng::Engine engine{{}};
    Context context;
    DependencyManager manager{context};

    void SetUp() override { s_Seen.clear(); }
    // Steps the engine by a tenth of a second until the task is done; without these steps a delay
    // inside it would never pass.
    void Run(const eng::Task<>& task)
    {
        while (task.pending())
            engine.advance(0.1);
    }
    // Nothing else calls the manager's updates here, so this does it by hand after each engine
    // step. It hands on the engine's frame time, not the step itself.
    void Advance(int frames, double step)
    {
        for (; frames > 0; --frames) {
            engine.advance(step);
            manager.OnUpdate(eng::frameTime());
            manager.OnLateUpdate(eng::frameTime());
        }
    }
};

TEST_F(DependencyManagerTest, DrivesServicesInOrder)
{
    ServiceFactory services;
    services.Add(std::make_unique<Early>());
    Slow& slow = services.Add(std::make_unique<Slow>());
    manager.Register(std::move(services));

    Run(manager.Initialize());
    Run(manager.Start());
    manager.Activate();
    manager.OnUpdate(0.1f);
    // Early has started before Slow because Slow waits 0.25 s first, and Activate is called only
    // after both have.
    EXPECT_EQ(s_Seen, "early.initialize early.start slow.start slow.activate early.update ");
    EXPECT_EQ(manager.Get<IActivate>(), &slow);

    // 60 frames of 0.1 s make 6 s; what is left after the quiet start has room for four ticks, all
    // of which throw.
    Advance(60, 0.1); // 3 s of peace, then one tick a second
    EXPECT_EQ(slow.Ticks, 4);

    s_Seen.clear();
    manager.DeActivate();
    manager.Finish();
    manager.DeInitialize();
    // Slow logs nothing on its way down, and Early finishes before it is deinitialized.
    EXPECT_EQ(s_Seen, "early.finish early.deinitialize ");
}

TEST_F(DependencyManagerTest, TellsSlowServicesTheRealTimeAtAnySpeed)
{
    ServiceFactory services;
    const Slow& slow = services.Add(std::make_unique<Slow>());
    manager.Register(std::move(services));
    Run(manager.Initialize());
    Run(manager.Start());
    // 250 frames of 0.02 s are 5 s, which takes the service past its quiet start, so that the
    // measuring below sees regular ticks only.
    Advance(250, 0.02);
    for (const float speed : {1.f, 2.f, 0.f}) {
        eng::Time::current().setScale(speed);
        const float before = slow.Heard;
        Advance(500, 0.02);
        // 500 steps of 0.02 s are 10 s, expected even at speed 0. Ticks come about a second apart,
        // so one more or less may fall into the window; hence the tolerance of 1.1.
        EXPECT_NEAR(slow.Heard - before, 10, 1.1) << "at speed " << speed;
    }
}

TEST(GameDependencyManager, TellsOnceWhichServiceTakesLongToStart)
{
    class Sleeper final : public IStarteableWithContextAsync {
        eng::Task<> OnStartAsync(IContext&) override { co_await eng::delay(4.2); }
    };
    // Collects the name from each report, so a service reported twice would show up twice.
    struct Crashes final : ICrashService {
        std::string Slow;
        void LogService(const ServiceDiagnosticsSnapshot& snapshot) override
        {
            Slow += snapshot.ServiceName + " ";
        }
        void LogException(
            const std::exception_ptr&, std::string_view, const eng::Thing*, ExceptionBehaviour) override
        {
        }
    } crashes;
    eng::Engine engine{{}};
    Context context;
    GameDependencyManager manager(context);
    // Set before anything starts, so that no report is missed.
    manager.SetCrashService(&crashes);
    ServiceFactory services;
    services.Add(std::make_unique<Sleeper>());
    services.Add(std::make_unique<Slow>());
    manager.Register(std::move(services));
    // Not waited for: Start is called right away, and the loop below advances the engine for both.
    eng::detach(manager.Initialize());
    const eng::Task<> start = manager.Start();
    while (start.pending())
        engine.advance(0.1);
    // Sleeper needs 4.2 s and Slow 0.25 s, so the limit may lie anywhere between. A single name
    // also shows that waiting on doesn't repeat the report.
    EXPECT_EQ(crashes.Slow, "Sleeper ") << "the other one was quick enough";
}

TEST(GameDependencyManager, NeverCallsAServiceAgainThatFailedToStart)
{
    // Each expected log ends with the step that failed: no later phase may reach the service, not
    // even the ones that clean up.
    const std::pair<const char*, const char*> cases[] = {
        {"Initialize", "Initialize "},
        {"InitializeAsync", "Initialize InitializeAsync "},
        {"OnBeforeStart", "Initialize InitializeAsync OnBeforeStart "},
        {"OnStart", "Initialize InitializeAsync OnBeforeStart OnStart "},
        {"OnStartAsync", "Initialize InitializeAsync OnBeforeStart OnStart OnStartAsync "},
    };
    for (const auto& [where, seen] : cases) {
        SCOPED_TRACE(where);
        // Engine, context and manager are new for each case, so a failure in one can't carry over
        // into the next.
        eng::Engine engine{{}};
        Context context;
        GameDependencyManager manager(context);
        context.SetServices(&manager);
        ServiceFactory services;
        services.Add(std::make_unique<Broken>(where));
        manager.Register(std::move(services));
        const auto run = [&](const eng::Task<>& task) {
            while (task.pending())
                engine.advance(0.1);
        };
        s_Seen.clear();

        // From here all phases are called as if nothing had happened; the manager itself has to
        // leave the broken service out.
        run(manager.Initialize());
        run(manager.Start());
        run(manager.SetupBeforeActivate(RuntimeDataDelivery()));
        manager.Activate();
        manager.GameStarted();
        // 6 s of frames, long enough for a slow update to come if the service were still on the
        // list.
        for (int frame = 0; frame < 60; ++frame) {
            engine.advance(0.1);
            manager.OnUpdate(0.1f);
            manager.OnLateUpdate(0.1f);
        }
        // It can't be looked up any more either.
        EXPECT_FALSE(manager.Has<IGameState>());
        manager.DeActivate();
        manager.Finish();
        manager.DeInitialize();

        EXPECT_EQ(s_Seen, seen);
    }
}

class Idle final : public IUpdateable, public ILateUpdateable, public ISlowUpdate {
    void OnUpdate(float) override { }
    void OnLateUpdate(float) override { }
    void OnSlowUpdate(float) override { }
};

TEST_F(DependencyManagerTest, NeedsNoMemoryForIdleServices)
{
    ServiceFactory services;
    for (int i = 0; i < 108; ++i)
        services.Add(std::make_unique<Idle>());
    manager.Register(std::move(services));
    Run(manager.Initialize());
    Run(manager.Start());
    Advance(250, 0.02); // the slow ones have had their first round
    // Counting begins here, after registering, starting and the first slow round, which may
    // allocate. The 100 frames below last 2 s, so slow updates are part of what is measured.
    const Allocations allocations;
    Advance(100, 0.02);
    EXPECT_EQ(allocations.since(), 0u);
}

// Can take its own manager down from within an update, while the manager is still going through
// its services.
class Ending final : public IUpdateable {
public:
    DependencyManager* Ends = nullptr;

private:
    void OnUpdate(float) override
    {
        s_Seen += "ending ";
        if (Ends) {
            Ends->Finish();
            Ends->DeInitialize();
        }
    }
};

TEST_F(DependencyManagerTest, MayEndDuringAnUpdate)
{
    ServiceFactory services;
    // Add returns the service itself, so the first one can be told what to end. The second keeps
    // its null and would only log.
    services.Add(std::make_unique<Ending>()).Ends = &manager;
    services.Add(std::make_unique<Ending>());
    manager.Register(std::move(services));
    Run(manager.Initialize());
    Run(manager.Start());
    manager.OnUpdate(0.1f);
    manager.OnUpdate(0.1f);
    // One entry for two updates: the second service is skipped in the very frame the first one
    // ends, and the next update finds nobody to call.
    EXPECT_EQ(s_Seen, "ending ");
}

TEST_F(DependencyManagerTest, RefusesPhasesOutOfOrder)
{
    // The manager is fresh, neither initialized nor started, so there is nothing yet that these
    // could undo.
    EXPECT_THROW(manager.DeActivate(), eng::Error);
    EXPECT_THROW(manager.Finish(), eng::Error);
    EXPECT_THROW(manager.DeInitialize(), eng::Error);
}

} // namespace
} // namespace Corvane
