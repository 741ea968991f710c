/*
 * Tests clips that move objects and fields, and the player that runs them. A clip is read from
 * text, added to the player and played by name; frames then move its time, call its events and
 * write the values. The fixture has a chest with the player and a lamp, and a lid below it that
 * the clip "slide" moves, so that x directly shows the moment the clip is at. Times set by hand,
 * fades, waits and refusals are checked in the same way.
 */
#include "engine/motion/ClipPlayer.h"

#include "Allocations.h"
#include "engine/motion/MotionTest.h"
#include "engine/render/ModelRenderer.h"

namespace {

using namespace eng;

/// Has a field that clips move and a method that they call.
class Lamp final : public Component {
    DESCRIBED(Lamp, Component)
public:
    FIELD(Colour, colour);
    // Clips address this field as "light", not by its name in the code.
    FIELD(float, m_light, storedAs("light")) = 0;
    FIELD(int, steps) = 0;
    BINDABLE(hear)

    std::string heard;
    int changes = 0;
    // Counts how often a clip has written to the fields.
    void afterReading() { ++changes; }

private:
    void hear(const std::string& text) { heard += text + " "; }
};

struct ClipTest : MotionTest {
    // The order matters: lid, lamp and player are each made from the chest above them.
    Object& chest = create("chest");
    Object& lid = create("lid", &chest);
    Lamp& lamp = chest.add<Lamp>();
    ClipPlayer& player = chest.add<ClipPlayer>();

    static AssetRef<Clip> read(const char* name, const std::string& text)
    {
        return readClip(text, std::string("clips/") + name + ".xml");
    }
    /// Its lid moves from 0 to 10 along x within a second.
    static AssetRef<Clip> slide(const char* name, const char* wrap)
    {
        // The ease of a key shapes the way that leads to it, so the first key needs none. At a
        // steady pace x is ten times the time in seconds.
        return read(name, std::string("<Clip seconds='1' wrap='") + wrap + R"('>
            <move object="lid" property="position">
                <key time="0" value="0 0 0"/> <key time="1" value="10 0 0" ease="Linear"/>
            </move>
            <event time="0" call="hear" text="begin"/> <event time="1" call="hear" text="end"/></Clip>)");
    }
    float x() const { return lid.localPosition().x; }
};

TEST_F(ClipTest, ShowsTheRightMomentAtTheEdges)
{
    struct Case {
        ClipWrap wrap;
        float time, moment; // of 2 seconds
    };
    // A loop shows its end at whole multiples of the length, so the last pose isn't skipped.
    // PingPong needs twice the length for one round: 4.5 is 0.5 into the second.
    const Case cases[] = {
        {ClipWrap::Once, 2, 2},
        {ClipWrap::Once, 2.5f, 2},
        {ClipWrap::Once, -1, 0},
        {ClipWrap::Clamp, 7, 2},
        {ClipWrap::Loop, 2, 2}, // the end, not the beginning
        {ClipWrap::Loop, 2.5f, 0.5f},
        {ClipWrap::Loop, 4, 2},
        {ClipWrap::Loop, -0.5f, 1.5f},
        {ClipWrap::PingPong, 2, 2},
        {ClipWrap::PingPong, 2.5f, 1.5f},
        {ClipWrap::PingPong, 4, 0},
        {ClipWrap::PingPong, 4.5f, 0.5f},
    };
    for (const Case& c : cases)
        EXPECT_FLOAT_EQ(clipMoment(c.time, 2, c.wrap), c.moment) << nameOf(c.wrap) << " at " << c.time;
    // A clip without length has only the moment 0, and the remainder must not be taken by zero.
    EXPECT_EQ(clipMoment(3, 0, ClipWrap::Loop), 0);
}

TEST_F(ClipTest, PlaysToItsEndAndStartsAnew)
{
    player.add(slide("open", "Once"));
    const auto wait = [](ClipPlayer* waited, Lamp* tell) -> Task<> {
        co_await waited->ended();
        tell->heard += "awaited ";
    };
    // The first frame after play already moves the clip: two quarters of a second give 5.
    player.play("open");
    detach(wait(&player, &lamp));
    frame(0.25);
    frame(0.25);
    EXPECT_FLOAT_EQ(x(), 5);
    EXPECT_EQ(lamp.heard, "begin ");
    frame(0.3);
    // The clip is at 1.1 seconds now. It is held to its end, told of it, stopped, and its time is
    // put back to 0.
    frame(0.3);
    EXPECT_EQ(x(), 10); // exactly its last pose
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(player.state("open").time, 0);
    EXPECT_EQ(lamp.heard, "begin end awaited ");

    // A run backwards needs its start set by hand, as the end has reset the time. At speed -2 it
    // takes half a second and ends at 0.
    player.state("open").time = 1;
    player.state("open").speed = -2;
    player.play("open");
    frame(0.25);
    EXPECT_FLOAT_EQ(x(), 5);
    frame(0.25);
    EXPECT_EQ(x(), 0);
    EXPECT_FALSE(player.isPlaying());
}

TEST_F(ClipTest, LetsModelsDoWhatTheyDoAllDay)
{
    Object& flag = create("flag");
    // The object is put together while inactive, so the player comes to life only when the model
    // is there. Nobody calls play: the model's "idle" starts by itself.
    flag.setActive(false);
    flag.add<ModelRenderer>().setModel(readModel(R"({"parts": [{"name": "cloth", "pos": [0, 0, 0]}],
        "clips": {"idle": {"sec": 1, "loop": true, "keys": {"cloth": {"pos": [[0, 0, 0, 0], [1, 0, 1, 0]]}}}}})",
        "models/flag.json"));
    const auto& cloth = flag.add<ClipPlayer>();
    flag.setActive(true);
    EXPECT_TRUE(cloth.isPlaying());
}

TEST_F(ClipTest, RepeatsWithEventsInEveryRound)
{
    player.add(slide("shake", "Loop"));
    player.play("shake");
    const float places[] = {5, 10, 5, 10, 2};
    const double steps[] = {0.5, 0.5, 0.5, 0.5, 0.2};
    for (size_t i = 0; i < std::size(places); ++i) {
        // Each step is taken in two frames, so the ends of the rounds are reached by adding up.
        // The times checked are 0.5, 1, 1.5, 2 and 2.2.
        frame(steps[i] / 2);
        frame(steps[i] / 2);
        EXPECT_NEAR(x(), places[i], 0.001f);
    }
    EXPECT_EQ(lamp.heard, "begin end begin end begin ");
    EXPECT_TRUE(player.isPlaying());
}

TEST_F(ClipTest, ShowsATimeSetByHandInTheSameFrame)
{
    player.add(slide("open", "Loop"));
    // With speed and time scale at 0, only the coroutine below can move the clip.
    player.state("open").speed = 0;
    player.play("open");
    time.setScale(0);
    // The player is passed as an argument because arguments are copied into the coroutine, while
    // captures would die with this temporary lambda.
    detach([](ClipPlayer* driven) -> Task<> {
        for (int i = 0; i < 2; ++i) {
            // Late comes before the poses are applied within a frame, so the new time shows
            // without a frame of delay.
            co_await next(FramePoint::Late);
            driven->state("open").time += realFrameTime();
        }
    }(&player));
    frame();
    EXPECT_FLOAT_EQ(x(), 1);
    frame();
    EXPECT_FLOAT_EQ(x(), 2);
    player.state("open").time = 1;
    // Shows the new time at once, without waiting for a frame. Stopping afterwards leaves the pose
    // as it is.
    player.apply();
    EXPECT_FLOAT_EQ(x(), 10);
    player.stop();
    EXPECT_FLOAT_EQ(x(), 10);
}

TEST_F(ClipTest, MovesFieldsAndTellsTheirComponents)
{
    // Keys without a time stand at 0. Hold keeps the old value until the key itself, so the lamp
    // is still enabled at 0.25 and disabled at 0.5.
    player.add(read("glow", R"(<Clip seconds="1">
        <move component="Lamp" property="colour"><key value="#000000"/><key time="1" value="#FFFFFF80" ease="Linear"/></move>
        <move component="Lamp" property="light"><key value="2"/></move>
        <move component="Lamp" property="steps"><key value="0"/><key time="1" value="3" ease="Linear"/></move>
        <move component="Lamp" property="enabled"><key value="true"/><key time="0.5" value="false" ease="Hold"/></move>
        <move object="lid" property="active"><key value="false"/></move>
    </Clip>)"));
    player.play("glow");
    frame(0.25);
    EXPECT_TRUE(lamp.isEnabled());
    frame(0.25);
    EXPECT_FLOAT_EQ(lamp.colour.r, 0.5f);
    EXPECT_EQ(lamp.steps, 2); // 1.5: halves go to the even number
    EXPECT_FALSE(lamp.isEnabled());
    EXPECT_FALSE(lid.isOn());
    // With the clip standing still, the values must not be written again, or a change made by
    // others would be lost and afterReading called for nothing.
    const int changes = lamp.changes;
    player.state("glow").speed = 0;
    frames(2);
    EXPECT_EQ(lamp.changes, changes); // a still picture stays as it was recorded
}

TEST_F(ClipTest, RefusesWhatItCannotPlay)
{
    player.add(slide("open", "Loop"));
    // An unknown name throws, while playing on an inactive object is only logged. Being switched
    // off while playing is normal and logs nothing.
    EXPECT_THROW(player.play("close"), Error);
    std::string logged;
    const LogListener before = setLogListener([&](LogLevel, const std::string& text) { logged += text; });
    player.play("open");
    chest.setActive(false); // ends it
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(logged, "");
    player.play("open");
    EXPECT_FALSE(player.isPlaying());
    setLogListener(before);
    EXPECT_NE(logged.find("inactive"), std::string::npos);
}

TEST_F(ClipTest, FadesFromWhatShows)
{
    lid.setLocalPosition(Vec3(100, 0, 0));
    player.add(slide("open", "Once"));
    // The fade takes 0.4 seconds and mixes with the position the lid has, not with another clip.
    player.play("open", 0.4f);
    frame(0.2);
    EXPECT_FLOAT_EQ(x(), 51); // half of the 100, half of the 2 where the clip is
    // The fade is over, so only the clip counts: 4 after 0.4 seconds.
    frame(0.2);
    EXPECT_FLOAT_EQ(x(), 4);
}

TEST_F(ClipTest, NamesTheLineOfAMistake)
{
    struct Case {
        const char* text;
        const char* message;
    };
    // The line named is that of the faulty element. A clip without seconds and without joints has
    // nowhere to take its length from.
    const Case cases[] = {
        {"<Clip seconds='1'>\n<mvoe/></Clip>", "clips/a.xml:2: <mvoe> doesn't belong into <Clip>"},
        {"<Clip seconds='1'>\n<move property='scale'>\n<key value='1 x'/></move></Clip>", "clips/a.xml:3: "},
        {"<Clip seconds='1'><move property='scale'><key ease='Fast' value='1'/></move></Clip>", "Fast"},
        {"<Clip/>", "length"},
        {"<Clip", "clips/a.xml:1: "},
    };
    for (const Case& c : cases) {
        try {
            readClip(c.text, "clips/a.xml");
            ADD_FAILURE() << c.text;
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(c.message), std::string::npos) << error.what();
        }
    }
}

} // namespace
