/*
 * Runs tweens in frames of a tenth of a second and checks values, callbacks and lifetimes. A tween
 * is described by chained calls, runs by itself from the next frame, and is steered through the
 * handle it returns; sequences take tweens in as parts. The fixture's star is the object moved,
 * and callbacks made by note write into one string, so that a comparison shows both which were
 * called and in what order. Much of it concerns how a tween ends: completed, killed, or together
 * with its object.
 */
#include "engine/motion/Tweens.h"

#include "Allocations.h"
#include "engine/motion/MotionTest.h"
#include "engine/motion/TweenPlayer.h"

namespace {

using namespace eng;
using tween::sequence;

/// As the reader of templates does it.
void set(Component& component, std::string_view name, std::string_view text)
{
    // Gives the address of the whole object, whatever bases it has, from which the field is then
    // found. The name must be one that the type has, since the result of find is used unchecked.
    void* part = dynamic_cast<void*>(&component);
    const Field& field = *typeOf(component).find(name, part);
    // Values written as text read themselves; the rest is taken for an enumeration, whose name is
    // turned into its number. Plain numbers are not supported here.
    if (field.type().kind == ValueType::Kind::Text)
        static_cast<const TextValue&>(field.type()).set(field.in(part), text);
    else
        static_cast<const IntegerValue&>(field.type())
            .set(field.in(part), static_cast<const EnumerationValue&>(field.type()).names().valueOf(text));
}

struct TweenTest : MotionTest {
    Object& star = create("star");
    std::string seen;

    auto note(const char* text)
    {
        // Keeps only the pointer to the text, which is fine for the literals used here.
        return [this, text] { seen += text; };
    }
    float x() const { return star.localPosition().x; }
};

TEST_F(TweenTest, ReachesItsEndExactlyWhateverTheSteps)
{
    // The length is no multiple of a frame: 0.3 seconds are not enough and the fourth frame goes
    // beyond. The target must still be met exactly, not overshot.
    const Tween tween = tween::moveLocal(star, Vec3(0.3f, 7, -1e6f), 0.35).onCompleted(note("done"));
    frames(3);
    EXPECT_EQ(seen, "");
    frame();
    EXPECT_EQ(star.localPosition(), Vec3(0.3f, 7, -1e6f));
    EXPECT_EQ(seen, "done");
    EXPECT_TRUE(tween.isOver());

    // A tween without length goes to its end in the next frame, with no division by zero.
    tween::scale(star, 3, 0);
    frame();
    EXPECT_EQ(star.localScale(), Vec3(3));
}

TEST_F(TweenTest, RunsOnItsClockAndPauses)
{
    float game = 0, real = 0;
    const Tween pausing = tween::value(0.0f, 1.0f, 1, [&](float value) { game = value; }).ease(Ease::Linear);
    // The game clock is the default. The real one goes on while the time scale is 0: five frames
    // give 0.5.
    tween::value(0.0f, 1.0f, 1, [&](float value) { real = value; }).ease(Ease::Linear).on(Clock::Real);
    frames(2);
    EXPECT_FLOAT_EQ(game, 0.2f);
    time.setScale(0);
    frames(3);
    EXPECT_FLOAT_EQ(game, 0.2f);
    EXPECT_FLOAT_EQ(real, 0.5f);
    // One frame counts double now, from 0.2 to 0.4.
    time.setScale(2);
    frame();
    EXPECT_FLOAT_EQ(game, 0.4f);
    pausing.pause();
    frame();
    EXPECT_FLOAT_EQ(game, 0.4f);
    time.setScale(1);
    // Turning around also ends the pause, and goes on from the value reached.
    pausing.playBackwards();
    frames(2);
    EXPECT_FLOAT_EQ(game, 0.2f);
}

TEST_F(TweenTest, SequencesReadStartValuesAtEachTurn)
{
    // The first move takes 0 to 0.2 seconds, the second 0.2 to 0.4, the joined scale starts
    // together with the second, and the pause lasts until 0.5. The second move begins at 5, not 1,
    // because a part reads its start value only when its turn comes, after the call before it.
    sequence()
        .append(tween::moveLocal(star, Vec3(1, 0, 0), 0.2).ease(Ease::Linear))
        .call([this] { star.setLocalPosition(Vec3(5, 0, 0)); })
        .append(tween::moveLocal(star, Vec3(7, 0, 0), 0.2).ease(Ease::Linear))
        .join(tween::scale(star, 2, 0.1))
        .interval(0.1)
        .callAt(0.1, note("early "))
        .call(note("last "))
        .onCompleted(note("done"));
    const float places[] = {0.5f, 5, 6, 7, 7};
    for (const float place : places) {
        frame();
        EXPECT_FLOAT_EQ(x(), place);
    }
    EXPECT_EQ(star.localScale(), Vec3(2));
    EXPECT_EQ(seen, "early last done");

    // one large step takes the same way
    star.setLocalPosition(Vec3(0));
    seen.clear();
    // All parts fit into one frame and must still run one after the other: the move ends at 1, the
    // call makes 3 of it, and the punch returns to 3. Start values read too early would give
    // another place.
    sequence()
        .append(sequence().append(tween::moveLocal(star, Vec3(1, 0, 0), 0.01)).call(note("inner ")))
        .call([this] { star.setLocalPosition(star.localPosition() * 3.0f); })
        .append(tween::punchPosition(star, Vec3(9), 0.01))
        .onCompleted(note("done"));
    frame();
    EXPECT_FLOAT_EQ(x(), 3);
    EXPECT_EQ(seen, "inner done");
}

TEST_F(TweenTest, SequencesLeaveOutPartsThatWereKilled)
{
    const Tween running = tween::moveLocal(star, Vec3(4, 0, 0), 0.2).ease(Ease::Linear);
    const Tween waiting = tween::scale(star, 3, 0.1).onCompleted(note("scaled "));
    // The two tweens become parts here and no longer run on their own.
    const ReusableTween both
        = sequence().append(running).append(waiting).onCompleted(note("done ")).reusable();
    frame();
    // One part is halfway and the other hasn't begun. The sequence still goes on through its full
    // time and completes, but "scaled" isn't told.
    running.kill();
    waiting.kill();
    frames(3);
    EXPECT_FLOAT_EQ(x(), 2);
    EXPECT_EQ(star.localScale(), Vec3(1));
    EXPECT_EQ(seen, "done ");
    // A reusable sequence brings killed parts back when it restarts, and its own kill isn't final
    // either: play goes on from where it stopped.
    both.restart(); // with all its parts
    frame();
    both.kill();
    both.play();
    frames(2);
    EXPECT_FLOAT_EQ(x(), 4);
    EXPECT_EQ(seen, "done scaled done ");

    const Tween once = tween::moveLocal(star, Vec3(9, 0, 0), 0.1);
    // Not reusable, so the killed part stays away for good, and the remaining rounds leave the
    // star alone.
    sequence().append(once).interval(0.1).loop(3);
    frame();
    once.kill();
    star.setLocalPosition(Vec3(5, 0, 0));
    frames(4);
    EXPECT_FLOAT_EQ(x(), 5); // in later rounds too
}

TEST_F(TweenTest, EndsWithItsObjectButNotWithItsActivity)
{
    struct Case {
        const char* why;
        void (*end)(Object& object);
        bool goesOn;
    };
    const Case cases[] = {
        {"an inactive object moves on", [](Object& object) { object.setActive(false); }, true},
        {"a destroyed one doesn't", [](Object& object) { destroy(&object); }, false},
        {"nor one that went back to its pool", [](Object& object) { endLife(object); }, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        seen.clear();
        Object& object = create("leaf");
        // Ended is told for whatever reason, completed only when the end was reached.
        tween::moveLocal(object, Vec3(1), 0.3).onCompleted(note("moved ")).onEnded(note("ended "));
        // This tween knows no object by itself; bindTo makes it end with one.
        tween::value(0.0f, 1.0f, 0.3, [](float) { }).bindTo(object).onCompleted(note("told "));
        // The sequence is tied to the object through its part, so the last call must not come when
        // the object is gone.
        sequence().append(tween::scale(object, 2, 0.2)).interval(0.1).call(note("last "));
        frame();
        c.end(object);
        frames(3);
        EXPECT_EQ(seen, c.goesOn ? "moved ended told last " : "ended ");
        EXPECT_FALSE(tween::isRunning(object));
    }
}

TEST_F(TweenTest, KillsAndCompletesByTargetAndId)
{
    // The address serves only as a key that nobody else has.
    const TweenId rewards{&seen};
    tween::moveLocal(star, Vec3(4), 1).onCompleted(note("moved ")).onEnded(note("ended "));
    tween::scale(star, 4, 1).id(rewards).onCompleted(note("scaled "));
    frames(2);
    EXPECT_TRUE(tween::isRunning(star));
    // An id is added to the target, so the scale is found under both.
    EXPECT_EQ(tween::all(star).size(), 2u);
    tween::kill(rewards);
    EXPECT_FALSE(tween::isRunning(rewards));
    EXPECT_LT(star.localScale().x, 4);
    // Jumps to the end and calls back at once; the next frame must not call a second time.
    tween::complete(star);
    EXPECT_EQ(seen, "moved ended ");
    EXPECT_FLOAT_EQ(x(), 4);
    frame();
    EXPECT_EQ(seen, "moved ended ");

    const Tween late = tween::moveLocal(star, Vec3(9), 1).onCompleted(note("late ")).onEnded(note("left"));
    // The tween ends with the star and tells "left" but not "late". Completing it afterwards must
    // do nothing, above all not write to the object.
    destroy(&star);
    late.complete(); // its memory may be somebody else's by now
    EXPECT_EQ(seen, "moved ended left");
}

TEST_F(TweenTest, WaitsEndWithTheTweenForWhateverReason)
{
    // The tween is passed by value, so the waiting coroutine has its own handle.
    const auto wait = [](Tween tween, std::string* seen, const char* text) -> Task<> {
        co_await tween.ended();
        *seen += text;
    };
    const Tween killed = tween::scale(star, 2, 1);
    detach(wait(killed, &seen, "killed "));
    detach(wait(tween::scale(star, 2, 0.1), &seen, "completed "));
    frame();
    EXPECT_EQ(seen, "completed ");
    // The waiting code goes on within this call, not in the next frame.
    killed.kill();
    EXPECT_EQ(seen, "completed killed ");
    // The tween is over already, so the wait doesn't suspend.
    detach(wait(killed, &seen, "at once"));
    EXPECT_EQ(seen, "completed killed at once");
    detach(wait(tween::scale(star, 2, 1), &seen, "never, since the program ends"));
    // Drops the waiting code without letting it go on, so its text is missing.
    motion.cancelWaits();
    EXPECT_EQ(seen, "completed killed at once");
}

TEST_F(TweenTest, Loops)
{
    // Three rounds there, back and there end at 2, and completed is told once for all of them.
    tween::moveLocal(star, Vec3(2, 0, 0), 0.2)
        .ease(Ease::Linear)
        .loop(3, Loop::BackAndForth)
        .onCompleted(note("x"));
    std::vector<float> places;
    for (int i = 0; i < 8; ++i) {
        frame();
        // Rounded so that the list can be compared exactly.
        places.push_back(std::round(x() * 100) / 100);
    }
    EXPECT_EQ(places, (std::vector<float>{1, 2, 1, 0, 1, 2, 2, 2}));
    EXPECT_EQ(seen, "x");

    star.setLocalPosition(Vec3(0));
    sequence()
        .append(tween::moveLocal(star, Vec3(1, 0, 0), 0.1).ease(Ease::Linear))
        .append(tween::moveLocal(star, Vec3(3, 0, 0), 0.1).ease(Ease::Linear))
        .call(note("!"))
        .loop(2);
    places.clear();
    for (int i = 0; i < 5; ++i) {
        // The steps end at 0.1, 0.2, 0.35, 0.45 and 0.55 seconds. At 0.2 the second round has
        // begun and shows its start 0, not the end 3; at 0.35 it is halfway from 1 to 3.
        frame(i == 2 ? 0.15 : 0.1);
        places.push_back(std::round(x() * 100) / 100);
    }
    EXPECT_EQ(places, (std::vector<float>{1, 0, 2, 3, 3}));
    EXPECT_EQ(seen, "x!!");
}

TEST_F(TweenTest, TurnsPunchesAndFollowsPaths)
{
    tween::rotateLocal(star, Vec3(0, 0, 350), 0.2).ease(Ease::Linear);
    frame();
    EXPECT_NEAR(star.localAngles().z, 355, 0.01f); // the short way
    frame();
    EXPECT_NEAR(star.localAngles().z, 350, 0.01f);
    // From 350 to 710 is a whole turn, which the short way would leave out. Half of it leads to
    // 530, the same as 170.
    tween::rotateLocal(star, Vec3(0, 0, 710), 0.2, tween::Turn::WholeAngle).ease(Ease::Linear);
    frame();
    EXPECT_NEAR(star.localAngles().z, 170, 0.01f); // half of a whole turn further

    // A punch goes out by the full amount until the middle and is back exactly at the end.
    tween::punchScale(star, Vec3(0.5f, 0, 0), 0.2).ease(Ease::Linear);
    frame();
    EXPECT_EQ(star.localScale(), Vec3(1.5f, 1, 1));
    frame();
    EXPECT_EQ(star.localScale(), Vec3(1));

    // The way is 10 long and passed at an even pace, so half the time leads to 5 and not to the
    // point at 4.
    tween::moveThrough(star, {Vec3(4, 0, 0), Vec3(10, 0, 0)}, 1).ease(Ease::Linear);
    frames(5);
    EXPECT_NEAR(x(), 5, 0.05f); // half of the way, not the second point
    frames(5);
    EXPECT_EQ(x(), 10);
}

TEST_F(TweenTest, RunsAndRestartsWithoutAllocating)
{
    std::vector<ReusableTween> tweens(200);
    for (ReusableTween& tween : tweens)
        tween = tween::scale(create("effect"), 2, 0.3).ease(Ease::OutCubic).reusable();
    // Lets the first runs finish, so that only restarts and frames are counted below.
    frames(6);
    const Allocations before;
    for (int run = 0; run < 3; ++run) {
        // Passing start, end and length again reuses the tween that exists.
        for (const ReusableTween& tween : tweens)
            tween.restart(Vec3(0), Vec3(static_cast<float>(run)), 0.2);
        frames(4);
    }
    EXPECT_EQ(before.since(), 0u);
    EXPECT_TRUE(tweens[0].isOver());
    // Without arguments it keeps the last values and shows the start at once. Root 0 is the star,
    // so root 1 belongs to the first tween.
    tweens[0].restart();
    EXPECT_EQ(scenes.active().roots()[1]->localScale(), Vec3(0));
}

TEST_F(TweenTest, SequencesCanBeReused)
{
    const ReusableTween pulse = sequence()
                                    .append(tween::moveLocal(star, Vec3(4, 0, 0), 0.1))
                                    .append(tween::moveLocal(star, Vec3(0), 0.1))
                                    .onCompleted(note("pulse "))
                                    .reusable();
    for (int run = 0; run < 2; ++run) {
        frame();
        EXPECT_FLOAT_EQ(x(), 4);
        frame();
        EXPECT_FLOAT_EQ(x(), 0);
        // Also after the last round, so a third run is under way when the loop ends.
        pulse.restart();
    }
    frame();
    pulse.kill(); // halfway
    // The star is at 4; restarting puts it back to where the sequence began, without a frame.
    pulse.restart();
    EXPECT_FLOAT_EQ(x(), 0);
    frames(2);
    EXPECT_EQ(seen, "pulse pulse pulse ");
}

TEST_F(TweenTest, ReusableOnesServeEachLifeOfAPooledObject)
{
    const ReusableTween grow = tween::scale(star, 1, 0.1).reusable();
    // This would end an ordinary tween for good. The reusable one can be started again for the
    // object's next life.
    endLife(star);
    grow.restart(Vec3(0), Vec3(2), 0.1);
    frames(2);
    EXPECT_EQ(star.localScale(), Vec3(2));
}

TEST_F(TweenTest, PlaysWhatATemplateDescribes)
{
    Object& panel = create("panel");
    // The player must not start before its fields are filled in.
    panel.setActive(false);
    auto& player = panel.add<TweenPlayer>();
    set(player, "property", "position");
    set(player, "from", "0 -80 0");
    set(player, "to", "0 0 0");
    set(player, "ease", "Linear");
    panel.setActive(true);
    EXPECT_EQ(panel.localPosition().y, -80); // at once: nothing flashes up at its end
    frame(0.15);
    EXPECT_FLOAT_EQ(panel.localPosition().y, -40);
    // Goes to the end at once. The finished tween can still be played backwards, and 0.4 seconds
    // are more than it needs.
    player.tween().complete();
    EXPECT_EQ(panel.localPosition().y, 0);
    player.tween().playBackwards();
    frames(4);
    EXPECT_EQ(panel.localPosition().y, -80);
    // The length was never set, so this is the default of the player.
    EXPECT_DOUBLE_EQ(player.seconds(), 0.3);
}

} // namespace
