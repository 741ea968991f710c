/*
 * Checks a pool of copies by key: Allocate or AllocateAsync fills it from a template, Get hands a
 * copy out, Return takes it back and Clear ends it. The copies count the hooks called on them, and
 * the pool notes the key of each new copy. The tests follow single copies through these calls to
 * see their order, their state while idle, and what becomes of those still out when the pool is
 * cleared.
 */
#include "core/pools/ObjectCache.h"

#include "Allocations.h"
#include "engine/app/Engine.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

/// Counts the hooks that its pool calls.
class Arrow final : public eng::Component, public ICacheObject {
    DESCRIBED(Arrow, eng::Component)

public:
    int Made = 0;
    // Static, because it has to count copies that are already destroyed. The fixture sets it back
    // to 0 for each test.
    static inline int s_Destroyed = 0;

    void OnNewInstance() override { ++Made; }
    void OnBeforeDestroy() override { ++s_Destroyed; }
};

class ArrowCache final : public ObjectCache<int, Arrow> {
public:
    ArrowCache() { Initialize("ArrowCache"); }
    std::vector<int> Names; // of all new copies

private:
    void OnNewInstance(const int& name, Arrow& newInstance) override
    {
        EXPECT_EQ(newInstance.Made, 0) << "the pool comes first: it tells the copy who it is";
        Names.push_back(name);
    }
};

struct ObjectCacheTest : testing::Test {
    // The engine comes first among the members, as the template is created in it. Being destroyed
    // in reverse order, the cache goes before the engine.
    eng::Engine Engine{{}};
    Arrow& Template = eng::create("Arrow").add<Arrow>();
    ArrowCache Cache;

    ObjectCacheTest() { Arrow::s_Destroyed = 0; }
};

} // namespace

TEST_F(ObjectCacheTest, HandsOutTheOneThatWaitsLongest)
{
    Cache.Allocate(7, Template, 2);
    Arrow* const first = Cache.Get(7);
    Arrow* const second = Cache.Get(7);
    Arrow* const extra = Cache.Get(7);
    // The vector holds three sevens: two copies from Allocate, and a third made by Get when both
    // were out.
    EXPECT_EQ(Cache.Names, std::vector(3, 7)) << "an empty pool makes another copy";
    EXPECT_FALSE(extra->object().isOn());

    // The copy is switched on and moved as its user would do it. Return has to undo both.
    extra->object().setActive(true);
    extra->object().setParent(nullptr);
    // They go back as second, extra, first and come out in that same order, so the pool is a queue
    // and not a stack.
    for (Arrow* arrow : {second, extra, first})
        Cache.Return(7, arrow);

    EXPECT_FALSE(extra->object().isOn());
    EXPECT_EQ(extra->object().parent(), first->object().parent()) << "idle copies lie together";
    EXPECT_EQ(Cache.Get(7), second);
    EXPECT_EQ(Cache.Get(7), extra);
    EXPECT_EQ(Cache.Get(7), first);
    // Where Get would make another copy, TryGet gives null.
    EXPECT_EQ(Cache.TryGet(7), nullptr);
}

TEST_F(ObjectCacheTest, ReturnedCopyIsGoneForWhoeverAimedAtIt)
{
    Cache.Allocate(1, Template, 1);
    Arrow* const arrow = Cache.Get(1);
    const eng::Handle<Arrow> target(arrow);
    Cache.Return(1, arrow);
    // The object lives on in the pool, but a handle from before the return no longer finds it,
    // even though the same copy is handed out again later.
    EXPECT_FALSE(target.exists());
    Cache.Return(1, arrow); // twice: or two callers would get the same one
    EXPECT_EQ(Cache.Count(1), 1);
    EXPECT_EQ(Cache.Get(1), arrow);
}

TEST_F(ObjectCacheTest, ClearDestroysIdleCopiesNowAndTheOthersWhenTheyReturn)
{
    Cache.Allocate(1, Template, 3);
    Arrow* const out = Cache.Get(1);
    Cache.Clear();
    EXPECT_EQ(Arrow::s_Destroyed, 2);
    // A cleared key gives null, unlike a pool that has merely run empty and makes another copy.
    EXPECT_EQ(Cache.Get(1), nullptr);
    Cache.Return(1, out);
    EXPECT_EQ(Arrow::s_Destroyed, 3);
    EXPECT_TRUE(out->object().isDying());
}

TEST_F(ObjectCacheTest, FillsItselfOverFramesUntilCleared)
{
    const eng::Task<> filling = Cache.AllocateAsync(1, Template, 10);
    EXPECT_TRUE(filling.pending());
    // A copy can be had while the filling still runs. It counts towards the ten, so nine are left
    // at the end.
    EXPECT_NE(Cache.Get(1), nullptr);
    for (int frame = 0; frame < 3; ++frame)
        Engine.advance(0.02);
    EXPECT_FALSE(filling.pending());
    EXPECT_EQ(Cache.Count(1), 9);

    const eng::Task<> late = Cache.AllocateAsync(2, Template, 100);
    Cache.Clear();
    // The same key is used again while the earlier filling was still under way. None of its
    // hundred copies may end up in the new pool.
    Cache.Allocate(2, Template, 1);
    for (int frame = 0; frame < 3; ++frame)
        Engine.advance(0.02);
    EXPECT_EQ(Cache.Count(2), 1) << "what was wanted before belongs to nobody";
}

TEST_F(ObjectCacheTest, SkipsCopiesThatWereDestroyedMeanwhile)
{
    Cache.Allocate(1, Template, 2);
    Arrow* const first = Cache.Get(1);
    Cache.Return(1, first); // now the second one
    Arrow* const second = Cache.Get(1);
    // Now the first copy is at the front again and the second behind it, so the next Get comes
    // upon the destroyed one first.
    Cache.Return(1, second);
    eng::destroy(&first->object());
    EXPECT_EQ(Cache.Get(1), second);
}

TEST_F(ObjectCacheTest, TrafficAllocatesNothing)
{
    Cache.Allocate(1, Template, 20);
    const auto shoot = [&] {
        Arrow* arrows[20];
        for (Arrow*& arrow : arrows) {
            arrow = Cache.Get(1);
            arrow->object().setParent(nullptr);
            arrow->object().setActive(true);
        }
        Engine.advance(0.02);
        for (Arrow* arrow : arrows)
            Cache.Return(1, arrow);
    };
    // One round goes ahead uncounted, so that whatever has to grow on first use has done so before
    // the counting starts.
    shoot();
    const Allocations allocations;
    for (int i = 0; i < 25; ++i)
        shoot();
    EXPECT_EQ(allocations.since(), 0u);
}
