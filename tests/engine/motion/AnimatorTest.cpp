/*
 * Drives an animator through whole frames and reads the result from the pose of a model with two
 * joints. Parameters set by a test are looked at in the next frame, where a change may enter a
 * state; that state then shows its first moment, and its time runs from the frame after. The
 * fixture builds a fresh wolf from the model and plan below for each test. Besides the states
 * themselves, the tests cover events, layers, replaced clips, listeners that interfere, and the
 * promise that running animators don't allocate.
 */
#include "engine/motion/Animator.h"

#include "Allocations.h"
#include "engine/motion/MotionTest.h"
#include "engine/render/ModelRenderer.h"

namespace {

using namespace eng;

// A key is a time followed by an offset from the joint's rest position. The time is a share of the
// clip's length, not seconds: the bite lasts 0.5 seconds and its last key stands at 1.
constexpr const char* Wolf = R"({"parts": [
    {"name": "body", "pos": [0, 1, 0]}, {"name": "head", "parent": "body", "pos": [0, 1, 0]}],
  "clips": {
    "walk": {"sec": 1, "loop": true, "keys": {"body": {"pos": [[0, 0, 0, 0], [0.5, 4, 0, 0], [1, 0, 0, 0]]}}},
    "bite": {"sec": 0.5, "loop": false, "keys": {"head": {"pos": [[0, 0, 0, 0], [1, 0, 0, 2]]}}},
    "fall": {"sec": 0.5, "loop": false, "keys": {"body": {"pos": [[0, 0, 0, 0], [1, 0, -1, 0]]}}}}})";

// The order of the changes matters, since the first one that applies is taken. A change without
// "from" applies in whatever state the animator is, and "after" counts in lengths of the clip.
constexpr const char* Plan = R"(<Animator>
    <bool name="Walking"/> <trigger name="Bite"/> <trigger name="Die"/> <int name="Variant"/>
    <float name="WalkSpeed" value="1"/> <float name="WalkOffset"/>
    <state name="Idle"/>
    <state name="Walk" clip="walk" speed="WalkSpeed" offset="WalkOffset"/>
    <state name="Bite" clip="bite"/>
    <state name="Fall" clip="fall"/>
    <state name="Roll" clip="walk" speed="2"/>
    <change to="Fall" when="Die and Variant = 0"/>
    <change to="Roll" when="Die and Variant > 0"/>
    <change from="Idle" to="Bite" when="Bite"/>
    <change from="Idle" to="Walk" when="Walking"/>
    <change from="Walk" to="Bite" when="Bite" fade="0.2"/>
    <change from="Walk" to="Idle" when="not Walking"/>
    <change from="Bite" to="Idle" after="1"/>
  </Animator>)";

// The ids are worked out from the names at compile time, so a misspelt name still compiles and
// shows only when it is used.
constexpr AnimatorId Walking = animatorId("Walking"), Bite = animatorId("Bite"), Die = animatorId("Die"),
                     Variant = animatorId("Variant"), WalkSpeed = animatorId("WalkSpeed"),
                     WalkOffset = animatorId("WalkOffset");

/// Counts what the events of clips tell.
class Hoofs final : public Component {
    // The description and BINDABLE let a clip find the method by the name in its event.
    DESCRIBED(Hoofs, Component)
public:
    void hear(const std::string&) { ++heard; }
    BINDABLE(hear)
    int heard = 0;
};

struct AnimatorTest : MotionTest {
    // Model and plan must stand before wolf: members are initialised in this order and makeWolf
    // reads both.
    std::shared_ptr<Model> model = readModel(Wolf, "models/wolf.json");
    std::shared_ptr<AnimatorPlan> plan = readAnimatorPlan(Plan, "animators/wolf.xml");
    Animator& wolf = makeWolf();

    Animator& makeWolf() const
    {
        Object& object = create("wolf");
        object.add<ModelRenderer>().setModel(model);
        auto& animator = object.add<Animator>();
        animator.setPlan(plan);
        return animator;
    }
    // Gives the position in the pose shown now, so a frame must have run for a change to be
    // visible here.
    Vec3 joint(const char* name) const
    {
        auto& shown = *wolf.get<ModelRenderer>();
        return shown.pose()[static_cast<size_t>(shown.joint(name))].position;
    }
};

TEST_F(AnimatorTest, FollowsItsParametersAndMovesTheModel)
{
    frame();
    EXPECT_EQ(wolf.stateName(), "Idle");
    wolf.setBool(Walking, true);
    frame();
    EXPECT_EQ(wolf.stateName(), "Walk");
    EXPECT_EQ(joint("body").x, 0); // its first moment
    frame(0.25);
    EXPECT_NEAR(joint("body").x, 2, 0.01f);
    // The two speeds multiply: 0.5 times 2 is normal speed, so 0.25 seconds lead from 0.25 to 0.5,
    // where x is 4.
    wolf.setSpeed(0.5f);
    wolf.setFloat(WalkSpeed, 2);
    frame(0.25);
    EXPECT_NEAR(joint("body").x, 4, 0.01f);
    // The state stands still at 0.5; the offset shows it at 0.75, halfway back from 4 to 0.
    wolf.setSpeed(0);
    wolf.setFloat(WalkOffset, 0.25f);
    frame();
    EXPECT_NEAR(joint("body").x, 2, 0.01f);

    wolf.setSpeed(1);
    wolf.setTrigger(Bite);
    frame();
    EXPECT_EQ(wolf.stateName(), "Bite");
    EXPECT_NEAR(joint("body").x, 2, 0.01f); // comes smoothly from there
    // The fade of 0.2 seconds is over by now, and the bite is half done.
    frame(0.25);
    EXPECT_NEAR(joint("body").x, 0, 0.01f); // not a part of the bite: at rest
    EXPECT_NEAR(joint("head").z, 1, 0.01f);
    frame(0.25);
    EXPECT_EQ(joint("head").z, 2); // exactly its last pose
    EXPECT_EQ(wolf.stateTime(), 1);
    // Reaching the end and leaving the state take two frames, so the last pose is really shown.
    // Idle then lasts one frame more, as only one change is taken in each.
    frame();
    EXPECT_EQ(wolf.stateName(), "Idle");
    frame();
    EXPECT_EQ(wolf.stateName(), "Walk");
}

TEST_F(AnimatorTest, KeepsTriggersUntilTheyAreUsedAndTakesTheFirstChange)
{
    wolf.setBool(Walking, true);
    wolf.setTrigger(Bite);
    frame();
    EXPECT_EQ(wolf.stateName(), "Bite"); // stands above walking in the file
    wolf.setTrigger(Bite);
    // Five frames play the bite and the sixth leaves it. The trigger stays set, because no change
    // from Bite asks for it.
    frames(6); // nothing uses it meanwhile
    EXPECT_EQ(wolf.stateName(), "Idle");
    frame();
    EXPECT_EQ(wolf.stateName(), "Bite");
    // Five frames of bite, one of Idle, and the seventh walks again.
    frames(7);
    EXPECT_EQ(wolf.stateName(), "Walk");
    wolf.setTrigger(Bite);
    wolf.resetTrigger(Bite);
    frame();
    EXPECT_EQ(wolf.stateName(), "Walk");
    // The change to Fall stands first and asks for Die too, but fails on Variant. It must not use
    // up the trigger, or Roll would never be reached.
    wolf.setInt(Variant, 2);
    wolf.setTrigger(Die);
    frame();
    EXPECT_EQ(wolf.stateName(), "Roll");
}

TEST_F(AnimatorTest, StartsAnewWhenItIsSwitchedOn)
{
    struct Ear {
        std::string heard;
        void hear(const std::string& state) { heard += state + " "; }
    } ear;
    wolf.setBool(Walking, true);
    const Vec3 rest = joint("body");
    frame();
    wolf.entered.add({&ear, &Ear::hear});
    // Switching off and on clears the parameters as well as the state: Walking was true, yet the
    // wolf stays in Idle afterwards.
    wolf.object().setActive(false);
    wolf.object().setActive(true);
    frames(2);
    EXPECT_EQ(wolf.stateName(), "Idle");
    // Play enters the state at once and tells the listeners before it returns, without a frame in
    // between.
    wolf.play("Fall");
    EXPECT_EQ(ear.heard, "Idle Fall ");
    EXPECT_THROW(wolf.play("Fly"), Error);
    frame();
    frame(0.5);
    EXPECT_NE(joint("body"), rest);
    wolf.object().setActive(false);
    wolf.object().setActive(true);
    frame();
    EXPECT_EQ(joint("body"), rest) << "not as it fell in its last life";
}

TEST_F(AnimatorTest, ListenersMaySetTriggersAndChangeThePlan)
{
    struct Ear {
        Animator& wolf;
        std::shared_ptr<AnimatorPlan> next;
        int bites = 0;
        void hear(const std::string& state)
        {
            // The count keeps this from going on for ever: only the first bite asks for another.
            if (state == "Bite" && ++bites == 1)
                wolf.setTrigger(Bite); // once more, when this one is over
            // This replaces the plan while the animator is still in the middle of the change to
            // Fall.
            if (state == "Fall")
                wolf.setPlan(next);
        }
    } ear{wolf, readAnimatorPlan("<Animator><state name='Dead'/></Animator>", "animators/dead.xml")};
    wolf.entered.add({&ear, &Ear::hear});
    wolf.setTrigger(Bite);
    // The first frame bites, five play it, the seventh is Idle and the eighth bites again.
    frames(9);
    EXPECT_EQ(ear.bites, 2);
    wolf.setTrigger(Die); // the next plan has no parameter where this one stood
    frames(2);
    EXPECT_EQ(wolf.stateName(), "Dead");
}

TEST_F(AnimatorTest, WalksAsSmoothlyAfterDays)
{
    wolf.setBool(Walking, true);
    frames(2);
    wolf.setFloat(WalkSpeed, 3e6f);
    frame(0.1); // 300,000 rounds
    wolf.setFloat(WalkSpeed, 1);
    // The time is near 300,000 here. A float has steps of about 0.03 there and would lose the
    // additions of 0.005, so the time has to be kept as a double.
    const double before = wolf.stateTime();
    for (int i = 0; i < 100; ++i)
        frame(0.005);
    EXPECT_NEAR(wolf.stateTime() - before, 0.5, 0.001);
}

TEST_F(AnimatorTest, ReplacesClipsByName)
{
    // The clip takes its movement from the model's own "fall", and its length too, as it gives no
    // seconds. Its name comes from the file name.
    const auto tail = readClip("<Clip joints='fall'/>", "clips/tail.xml");
    wolf.replaceClip("bite", tail);
    wolf.setTrigger(Bite);
    frame();
    frame(0.25);
    // Half of the fall lowers the body by 0.5 from its rest height of 1.
    EXPECT_NEAR(joint("body").y, 0.5f, 0.01f);
    EXPECT_EQ(wolf.clip()->name, "tail");
    // Passing no clip ends the replacement in the middle of the state; the body is no longer
    // lowered.
    wolf.replaceClip("bite", {});
    frame(0.1);
    EXPECT_EQ(joint("body").y, 1);
}

TEST_F(AnimatorTest, CallsTheEventsOfALoopOnceARound)
{
    auto& hoofs = wolf.object().add<Hoofs>();
    // The state keeps its name and plan entry while the clip behind it now loops.
    wolf.replaceClip("fall",
        readClip(R"(<Clip seconds="1" wrap="Loop">
        <event time="0" call="hear"/> <event time="0.35" call="hear"/></Clip>)",
            "clips/trot.xml"));
    wolf.play("Fall");
    frame(0);
    // Each check falls at 0.9 of a round, clear of the seam. The single frame after it crosses
    // into the next round, where the event at 0 must be heard once, not for the end and the
    // beginning both.
    for (const int heard : {2, 4, 6, 8}) {
        frames(9);
        EXPECT_EQ(hoofs.heard, heard);
        frame(0.1);
    }
}

TEST_F(AnimatorTest, LaysLaterLayersOnTop)
{
    // The trigger is declared for the whole animator, and the change inside the layer uses it.
    wolf.setPlan(readAnimatorPlan(R"(<Animator><trigger name="Bite"/>
        <state name="Walk" clip="walk"/>
        <layer><state name="Calm"/><state name="Bite" clip="bite"/><change to="Bite" when="Bite"/></layer></Animator>)",
        "animators/both.xml"));
    wolf.setTrigger(Bite);
    frame();
    frame(0.25);
    EXPECT_EQ(wolf.stateName(0), "Walk");
    EXPECT_EQ(wolf.stateName(1), "Bite");
    // The bite has no keys for the body, so the walk from the layer below still shows there.
    EXPECT_NEAR(joint("body").x, 2, 0.01f);
    EXPECT_NEAR(joint("head").z, 1, 0.01f);
}

TEST_F(AnimatorTest, LogsAnUnknownParameterOnce)
{
    int lines = 0;
    // The listener holds a reference to a local variable, so the former one is put back before the
    // test ends.
    const LogListener before = setLogListener([&](LogLevel, const std::string&) { ++lines; });
    for (int i = 0; i < 3; ++i)
        wolf.setFloat(animatorId("Wlaking"), 1);
    setLogListener(before);
    EXPECT_EQ(lines, 1);
}

TEST_F(AnimatorTest, MovesHundredsWithoutAllocating)
{
    std::vector<Animator*> pack;
    for (int i = 0; i < 256; ++i)
        pack.push_back(&makeWolf());
    // The first frame may still allocate; counting starts after it.
    frame();
    const Allocations before;
    for (int i = 0; i < 12; ++i) {
        for (size_t k = 0; k < pack.size(); ++k) {
            pack[k]->setBool(Walking, true);
            // Spreads the bites over the twelve frames, so that walking, fading and biting wolves
            // are counted together.
            if (k % 12 == static_cast<size_t>(i))
                pack[k]->setTrigger(Bite);
        }
        frame();
    }
    EXPECT_EQ(before.since(), 0u);
}

TEST_F(AnimatorTest, NamesMistakesInPlans)
{
    struct Case {
        const char* text;
        const char* message;
    };
    const Case cases[] = {
        {"<Animator/>", "needs a <state>"},
        {"<Animator><state name='A'/>\n<change to='B' when='C'/></Animator>",
            "a.xml:2: there is no state \"B\""},
        {"<Animator><state name='A'/><change to='A' when='Run'/></Animator>", "no parameter \"Run\""},
        {"<Animator><int name='N'/><state name='A'/><change to='A' when='N &lt; x'/></Animator>",
            "no condition"},
        {"<Animator><int name='N'/><state name='A' speed='N'/></Animator>", "N is no float"},
        {"<Animator><state name='A'/><change from='A' to='A'/></Animator>", "needs a condition"},
    };
    for (const Case& c : cases) {
        try {
            readAnimatorPlan(c.text, "animators/a.xml");
            ADD_FAILURE() << c.text;
        } catch (const Error& error) {
            // Compares only a part of the message, so the wording around it may change.
            EXPECT_NE(std::string(error.what()).find(c.message), std::string::npos) << error.what();
        }
    }
}

} // namespace
