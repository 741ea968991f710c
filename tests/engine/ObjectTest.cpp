/*
 * Checks the life of objects and components: the order of their hooks, handles to copies and
 * pooled objects, world matrices and the storage of Notice. Recorder components append their hooks
 * to one static string, which seen hands over and empties, so each comparison covers what happened
 * since the last one. The fixture has Scenes without an engine, and its frame runs update,
 * lateUpdate and removeDestroyed in this order.
 */
#include "engine/objects/Scene.h"

#include "Allocations.h"
#include "engine/data/Random.h"
#include "engine/objects/Callback.h"

#include <glm/gtc/matrix_transform.hpp>
#include <gtest/gtest.h>

namespace {

using namespace eng;

/// Writes down its hooks, so that tests can check their order.
class Recorder final : public Component {
    DESCRIBED(Recorder, Component)
public:
    // Declared with FIELD, and copy carries both over, the handle turned towards the copy's own
    // child.
    FIELD(Handle<Recorder>, m_Other);
    FIELD(std::vector<int>, m_Numbers);
    static inline std::string s_Seen;

private:
    void note(const char* hook) { s_Seen += object().name() + "." + hook + " "; }
    void created() override { note("created"); }
    void enabled() override { note("enabled"); }
    void disabled() override { note("disabled"); }
    void start() override { note("start"); }
    void update() override { note("update"); }
    void destroyed() override { note("destroyed"); }
};

/// Switches another object off and on before that one has started.
class Waker final : public Component {
    DESCRIBED(Waker, Component)
public:
    Handle<Object> m_Other;

private:
    void start() override
    {
        m_Other->setActive(false);
        m_Other->setActive(true);
    }
};

struct ObjectTest : testing::Test {
    Scenes scenes;

    // Empties the text while taking it. SetUp calls it as well, because the text is static and
    // outlives a test.
    static std::string seen() { return std::exchange(Recorder::s_Seen, ""); }
    void frame()
    {
        scenes.update();
        scenes.lateUpdate();
        // Comes last, so an object destroyed between frames still gets one more update before its
        // disabled and destroyed hooks.
        scenes.removeDestroyed();
    }
    void SetUp() override { seen(); }
};

TEST_F(ObjectTest, RunsHooksInOrderAndJoinsUpdatesNextFrame)
{
    Object& parent = create("parent");
    parent.add<Recorder>();
    Object& child = create("child", &parent);
    child.add<Recorder>();
    // Adding a component runs created and enabled at once, while start waits for the next update.
    EXPECT_EQ(seen(), "parent.created parent.enabled child.created child.enabled ");
    frame();
    EXPECT_EQ(seen(), "parent.start child.start parent.update child.update ");
    parent.setActive(false);
    EXPECT_EQ(seen(), "parent.disabled child.disabled ");
    frame();
    EXPECT_EQ(seen(), "");
    parent.setActive(true);
    frame();
    // Switching on again brings enabled but no second start.
    EXPECT_EQ(seen(), "parent.enabled child.enabled parent.update child.update ");
    const Handle<Object> handle(&child);
    destroy(&parent);
    // The handle gives up at once, although the hooks run only when the frame removes the objects.
    EXPECT_FALSE(handle.exists());
    EXPECT_EQ(seen(), "");
    frame();
    EXPECT_EQ(seen(),
        "parent.update child.update parent.disabled child.disabled parent.destroyed child.destroyed ");
}

TEST_F(ObjectTest, StartsOnceWhoWasSwitchedOffAndOnBefore)
{
    // Created before the woken object, so its start runs first in the same update, while the other
    // one still waits for its own start. Being enabled twice must not put that one in line twice.
    auto& waker = create("waker").add<Waker>();
    Object& woken = create("woken");
    woken.add<Recorder>();
    waker.m_Other = &woken;
    seen();
    scenes.update();
    EXPECT_EQ(seen(), "woken.disabled woken.enabled woken.start woken.update ");
    destroy(&woken);
    // Called without an update before it, so no further update is in the text.
    scenes.removeDestroyed();
    EXPECT_EQ(seen(), "woken.disabled woken.destroyed ");
    frame(); // the sanitizer sees whoever still remembers it
    EXPECT_EQ(seen(), "");
}

TEST_F(ObjectTest, CopiesPointIntoTheCopyAndOutliveTheirPooledLives)
{
    Object& source = create("source");
    Object& inner = create("inner", &source);
    source.add<Recorder>().m_Other = &inner.add<Recorder>();
    source.get<Recorder>()->m_Numbers = {1, 2};

    Object& twin = copy(source);
    // A C++ reference to the field inside the copy, not a handle of its own. It shows the field
    // after endLife, while the handle copied below keeps what it held before.
    const Handle<Recorder>& reference = twin.get<Recorder>()->m_Other;
    EXPECT_EQ(&reference->object(), twin.child(0));
    EXPECT_EQ(twin.get<Recorder>()->m_Numbers, (std::vector{1, 2}));

    const Handle<Recorder> taken = reference;
    // The object stays in memory but begins another life. Handles taken outside go stale and throw
    // when used, whereas the copy's own field moves on, and a handle made from it now belongs to
    // the new life.
    endLife(twin);
    EXPECT_TRUE(reference.exists());
    EXPECT_FALSE(taken.exists());
    EXPECT_THROW(taken->object(), Error);
    EXPECT_TRUE(Handle<Recorder>(reference).exists());
    EXPECT_NE(Handle<Recorder>(reference), taken);
}

/// Worked out anew from what each object says of itself.
Mat4 placeOf(const Object& object)
{
    // Scale applies first, then rotation, then translation; the parent's place is multiplied from
    // the left, up to the root.
    const Mat4 own
        = glm::scale(glm::translate(Mat4(1), object.localPosition()) * glm::mat4_cast(object.localRotation()),
            object.localScale());
    return object.parent() ? placeOf(*object.parent()) * own : own;
}

TEST_F(ObjectTest, StandsWhereAllAboveItHavePutIt)
{
    // The fixed seed repeats the same sequence, so a failing step can be found again.
    Generator random(7);
    const auto vector = [&](float low, float high) {
        return Vec3(random.range(low, high), random.range(low, high), random.range(low, high));
    };
    std::vector<Object*> objects;
    // Begins as a chain six deep, each object below the one before.
    for (int i = 0; i < 6; ++i)
        objects.push_back(&create("object", i > 0 ? objects.back() : nullptr));
    for (int step = 0; step < 2000; ++step) {
        Object &changed = *objects[random.range(0u, 6u)], &other = *objects[random.range(0u, 6u)];
        // Of the 8 values, 0 to 2 scale, turn and rehang, the other 5 move. Rehanging below one's
        // own child would close a ring, so that case moves the object instead. Scales near 1 keep
        // the numbers small: even 1.2 six times over is just about 3.
        const int change = random.range(0, 8);
        if (change == 0)
            changed.setLocalScale(vector(0.8f, 1.2f));
        else if (change == 1)
            changed.setLocalAngles(vector(0, 360));
        else if (change == 2 && !other.isBelow(changed))
            changed.setParent(&other, KeepPlace::Local);
        else
            changed.setLocalPosition(vector(-1, 1));
        // Reads one object per step, so changes above the others pile up unread before their
        // matrices are asked for.
        const Object& seen = *objects[random.range(0u, 6u)]; // what the others remember grows old
        const Mat4 expected = placeOf(seen), &found = seen.worldMatrix();
        for (int column = 0; column < 4; ++column)
            ASSERT_LT(glm::distance(found[column], expected[column]), 0.001f) << "step " << step;
    }
}

TEST(Notice, KeepsNoPlaceForListenersThatLeft)
{
    struct Listener {
        void hear() { }
    } staying, passing;
    Notice<> notice;
    // One listener stays, so the list is never empty and can't get its room back by simply being
    // cleared.
    notice.add({&staying, &Listener::hear});
    const auto comeAndGo = [&](int times) {
        for (; times > 0; --times) {
            notice.add({&passing, &Listener::hear});
            notice.remove({&passing, &Listener::hear});
        }
    };
    // Lets the storage grow to the size it needs before counting begins; after that 1000 rounds
    // must do without a single allocation.
    comeAndGo(3);
    const Allocations allocations;
    comeAndGo(1000);
    EXPECT_EQ(allocations.since(), 0u);
}

} // namespace
