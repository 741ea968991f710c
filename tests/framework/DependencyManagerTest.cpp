#include "framework/DependencyManager.h"

#include "Allocations.h"
#include "engine/app/Engine.h"
#include "framework/Context.h"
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

class Slow final : public IStarteableWithContextAsync, public IActivate, public ISlowUpdate {
public:
    int Ticks = 0;

private:
    eng::Task<> OnStartAsync(IContext&) override
    {
        co_await eng::delay(0.25);
        s_Seen += "slow.start ";
    }
    void Activate() override { s_Seen += "slow.activate "; }
    void OnSlowUpdate(float) override
    {
        ++Ticks;
        throw eng::Error(eng::ErrorKind::InvalidState, "this one always fails");
    }
};

class Broken final : public IStarteableWithContext, public IUpdateable {
    void OnStart(IContext&) override { throw eng::Error(eng::ErrorKind::InvalidState, "broken"); }
    void OnUpdate(float) override { s_Seen += "broken.update "; }
};

struct DependencyManagerTest : testing::Test {
    eng::Engine engine{{}};
    Context context;
    DependencyManager manager{context};

    void SetUp() override { s_Seen.clear(); }
    void Run(const eng::Task<>& task)
    {
        while (task.pending())
            engine.advance(0.1);
    }
};

TEST_F(DependencyManagerTest, DrivesServicesInOrderAndGoesOnWithoutTheBrokenOne)
{
    ServiceFactory services;
    services.Add(std::make_unique<Broken>());
    services.Add(std::make_unique<Early>());
    Slow& slow = services.Add(std::make_unique<Slow>());
    manager.Register(std::move(services));
    EXPECT_TRUE(manager.Has<Broken>());

    Run(manager.Initialize());
    Run(manager.Start());
    manager.Activate();
    manager.OnUpdate(0.1f);
    EXPECT_EQ(s_Seen, "early.initialize early.start slow.start slow.activate early.update ");
    EXPECT_FALSE(manager.Has<Broken>());
    EXPECT_EQ(manager.Get<IActivate>(), &slow);

    for (int frame = 0; frame < 60; ++frame) // 3 s of peace, then one tick a second
        manager.OnUpdate(0.1f);
    EXPECT_EQ(slow.Ticks, 4);

    s_Seen.clear();
    manager.DeActivate();
    manager.Finish();
    manager.DeInitialize();
    EXPECT_EQ(s_Seen, "early.finish early.deinitialize ");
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
    const auto frames = [this](int count) {
        for (; count > 0; --count) {
            manager.OnUpdate(0.02f);
            manager.OnLateUpdate(0.02f);
        }
    };
    frames(250); // the slow ones have had their first round
    const Allocations allocations;
    frames(100);
    EXPECT_EQ(allocations.since(), 0u);
}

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
    services.Add(std::make_unique<Ending>()).Ends = &manager;
    services.Add(std::make_unique<Ending>());
    manager.Register(std::move(services));
    Run(manager.Initialize());
    Run(manager.Start());
    manager.OnUpdate(0.1f);
    manager.OnUpdate(0.1f);
    EXPECT_EQ(s_Seen, "ending ");
}

TEST_F(DependencyManagerTest, RefusesPhasesOutOfOrder)
{
    EXPECT_THROW(manager.DeActivate(), eng::Error);
    EXPECT_THROW(manager.Finish(), eng::Error);
    EXPECT_THROW(manager.DeInitialize(), eng::Error);
}

} // namespace
} // namespace Corvane
