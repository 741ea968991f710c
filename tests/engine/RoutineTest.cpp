/*
 * Runs coroutines on a Walker component and checks when they go on, what ends them and what
 * happens while they end. Each routine writes signs to seen as it passes its steps, and the
 * fixture's frame advances the engine by 0.1 s. A routine runs up to its first wait as soon as it
 * is started.
 */
#include "engine/app/Engine.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

class Walker final : public Component {
    DESCRIBED(Walker, Component)
public:
    std::string seen;

    Routine inner()
    {
        seen += "i";
        co_await nextStep();
        throw Error(ErrorKind::Argument, "inner");
    }
    Routine outer()
    {
        seen += "o";
        try {
            co_await inner();
        } catch (const Error& error) {
            seen += error.what();
        }
        co_await seconds(0.25);
        seen += "!";
    }
    // Keeps a reference to the caller's id, so it sees the value assigned after the start; the
    // variable must outlive the routine.
    Routine guarded(RoutineId& other)
    {
        // A shared_ptr calls its deleter even for a null pointer, so this runs whenever the
        // routine's frame is destroyed.
        const std::shared_ptr<void> ending(nullptr, [&](void*) {
            Routines::current().stop(other);
            seen += "~";
        });
        for (;;)
            co_await nextStep();
    }
    Routine forever()
    {
        for (;; seen += ".")
            co_await nextStep();
    }
};

struct RoutineTest : testing::Test {
    Engine engine{{}};
    Walker& walker = create("walker").add<Walker>();

    void frame() { engine.advance(0.1); }
};

TEST_F(RoutineTest, GoesOnInTheSameStepWhenAnInnerOneEnds)
{
    run(walker, walker.outer());
    EXPECT_EQ(walker.seen, "oi");
    frame();
    // The inner routine's error is caught and its text written in the same frame. Then 0.25 s take
    // three frames of 0.1 s.
    EXPECT_EQ(walker.seen, "oiinner");
    frame();
    frame();
    EXPECT_EQ(walker.seen, "oiinner");
    frame();
    EXPECT_EQ(walker.seen, "oiinner!");
}

TEST_F(RoutineTest, EndsWithItsObjectsActivityAndStaysEnded)
{
    const RoutineId id = run(walker, walker.forever());
    frame();
    walker.setEnabled(false); // that alone doesn't end it
    frame();
    EXPECT_EQ(walker.seen, "..");
    // Ends the routine for good: switching the object on again doesn't revive it.
    walker.object().setActive(false);
    walker.object().setActive(true);
    frame();
    EXPECT_EQ(walker.seen, "..");
    EXPECT_FALSE(Routines::current().isRunning(id));

    run(walker, walker.forever());
    destroy(&walker.object());
    // The walker is gone after this, so the test only checks that the frames pass.
    frame();
    frame();
}

TEST_F(RoutineTest, MayStopAnotherWhileItIsStopped)
{
    RoutineId first, second;
    first = run(walker, walker.guarded(second));
    second = run(walker, walker.guarded(first));
    // Stopping the first stops the second, whose ending asks to stop the first again. That must
    // neither recurse nor write a third sign.
    Routines::current().stop(first);
    EXPECT_EQ(walker.seen, "~~");
    EXPECT_FALSE(Routines::current().isRunning(first));
    EXPECT_FALSE(Routines::current().isRunning(second));
}

} // namespace
