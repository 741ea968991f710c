/*
 * Checks how tasks end: by result, failure, cancelling, or the end of their owner. A task starts
 * when it is called and goes on without being awaited; detach starts one whose result nobody
 * takes. The fixture advances the engine by 0.1 s per frame, so a wait of 0.25 s ends in the
 * third.
 */
#include "engine/app/Engine.h"
#include "engine/tasks/Join.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

struct TaskTest : testing::Test {
    Engine engine{{}};

    void frame() { engine.advance(0.1); }
};

Task<int> later(int result, double seconds)
{
    co_await delay(seconds);
    co_return result;
}
Task<int> failing(const char* text)
{
    co_await nextFrame();
    throw Error(ErrorKind::Network, text);
}

TEST_F(TaskTest, EndsAtOnceOrAfterItsWaits)
{
    EXPECT_FALSE(finished(1).pending());
    const Task<int> task = later(7, 0.25);
    frame();
    frame();
    EXPECT_TRUE(task.pending());
    frame();
    EXPECT_FALSE(task.pending());
    int seen = 0;
    // Takes its values as parameters, which the coroutine keeps. Captures would live in the lambda
    // and could be gone before the task ends.
    const auto look = [](Task<int> source, int* target) -> Task<> { *target += co_await source; };
    detach(look(task, &seen)); // many may await one task, also after its end
    detach(look(task, &seen));
    // 7 + 7 without another frame, because awaiting an ended task goes on at once.
    EXPECT_EQ(seen, 14);
}

TEST_F(TaskTest, AllWaitsForEverybodyAndThrowsTheFirstFailure)
{
    std::vector<Task<int>> tasks;
    tasks.push_back(later(1, 0.3));
    tasks.push_back(failing("first"));
    tasks.push_back(failing("second"));
    const auto joined = all(std::move(tasks));
    frame();
    frame();
    // Both failures are there after the first frame, yet the result waits for the task of 0.3 s.
    EXPECT_TRUE(joined.pending());
    frame();
    frame();
    std::string message;
    detach([](Task<std::vector<int>> work) -> Task<> { co_await work; }(joined),
        [&](const std::exception_ptr& failure) { message = describe(failure); });
    // The first failure leads, and the second is kept as its cause.
    EXPECT_EQ(message, "first\n  because of: second");
}

TEST_F(TaskTest, FailuresThatNobodyAwaitsAreReportedAndCancelledOnesAreSilent)
{
    std::string reported;
    setFailureHandler(
        [&](const std::exception_ptr& failure, const Thing*) { reported += describe(failure) + ";"; });
    detach(failing("lost"));
    const CancelSource source;
    bool cleaned = false;
    detach([](CancelToken token, bool* done) -> Task<> {
        // Runs when the task's locals are destroyed, which shows that cancelling unwinds it.
        const std::shared_ptr<void> atEnd(nullptr, [done](void*) { *done = true; });
        co_await delay(100, Clock::Real, token);
    }(source.token(), &cleaned));
    frame();
    source.cancel();
    frame();
    // The handler refers to locals of this test, so it is taken out before they go.
    setFailureHandler({});
    EXPECT_EQ(reported, "lost;");
    EXPECT_TRUE(cleaned);
}

TEST_F(TaskTest, WaitsEndWithTheirOwner)
{
    Object& owner = create("owner");
    bool ended = false;
    detach([](CancelToken token, bool* done) -> Task<> {
        try {
            // The condition is never true, so only the owner's token can end the wait.
            co_await until([] { return false; }, token);
        } catch (const Error& error) {
            *done = error.kind() == ErrorKind::Cancelled;
        }
    }(life(owner), &ended));
    destroy(&owner);
    // The token isn't cancelled by destroy itself but in the frame that follows.
    EXPECT_FALSE(ended);
    frame();
    EXPECT_TRUE(ended);
}

TEST_F(TaskTest, WaitsEndWithTheServiceThatWaits)
{
    std::optional<LifeMark> service(std::in_place);
    const Task<> waiting
        = [](CancelToken token) -> Task<> { co_await delay(100, Clock::Real, token); }(life(*service));
    frame();
    EXPECT_TRUE(waiting.pending());
    // Unlike a destroyed object, a LifeMark ends its waits immediately, without a frame.
    service.reset();
    EXPECT_FALSE(waiting.pending());
}

TEST_F(TaskTest, PromisesEndOnceAndCancelWhenDropped)
{
    std::optional<Promise<int>> promise(std::in_place);
    int seen = 0;
    detach([](Task<int> task, int* target) -> Task<> { *target = co_await task; }(promise->task(), &seen));
    // Runs the awaiting task inside the call, so seen is set when succeed returns. A second result
    // is refused.
    EXPECT_TRUE(promise->succeed(3));
    EXPECT_EQ(seen, 3);
    EXPECT_FALSE(promise->succeed(4));

    promise.emplace();
    const Task<int> dropped = promise->task();
    // Without its promise the task can't get a value any more, so it must not stay pending.
    promise.reset();
    EXPECT_FALSE(dropped.pending());
}

TEST_F(TaskTest, AttachEndsOnlyTheWait)
{
    const CancelSource source;
    const Task<int> work = later(5, 0.15);
    const Task<int> wait = attach(work, source.token());
    // Ends the attached wait at once; the work behind it goes on and needs two frames for its 0.15
    // s.
    source.cancel();
    EXPECT_FALSE(wait.pending());
    EXPECT_TRUE(work.pending());
    frame();
    frame();
    EXPECT_FALSE(work.pending());
}

} // namespace
