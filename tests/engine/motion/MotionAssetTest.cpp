/*
 * Loads a template whose clip, plan and sound lie in files of their own, and lets two copies run.
 * It shows that loading the template brings these along, that movements start by themselves, and
 * that copies don't share their progress. The three movements touch different things, the lid, the
 * scale of the chest and the shine, so each can be checked alone.
 */
#include "engine/AssetFixture.h"
#include "engine/audio/AudioSource.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/TweenPlayer.h"

namespace eng {
namespace {

using MotionAssetTest = AssetFixture;

TEST_F(MotionAssetTest, TemplatesBringTheirClipsPlansTweensAndSounds)
{
    write("clips/open.xml", R"(<Clip seconds="1"><move object="lid" property="position">
        <key value="0 0 0"/><key time="1" value="10 0 0" ease="Linear"/></move></Clip>)");
    // Without an object named, the clip moves the one that carries the animator.
    write("clips/glow.xml", R"(<Clip seconds="1"><move property="scale">
        <key value="1 1 1"/><key time="1" value="3 3 3" ease="Linear"/></move></Clip>)");
    write("animators/chest.xml",
        R"(<Animator><clip file="clips/glow"/><state name="Glow" clip="glow"/></Animator>)");
    std::filesystem::create_directories(folder / "sounds");
    // The path is relative, so the tests have to be started from the top folder of the project.
    std::filesystem::copy_file("tests/engine/audio/tone.ogg", folder / "sounds/tone.ogg");
    write("templates/Chest.xml", R"(
<object>
  <ClipPlayer clip="clips/open"/>
  <Animator plan="animators/chest"/>
  <AudioSource sound="sounds/tone" volume="0.5"/>
  <object name="lid"/>
  <object name="shine"><TweenPlayer property="position" to="0 4 0" seconds="1" ease="Linear"/></object>
</object>)");

    // Files are named without their endings. If loading fails, the log is printed and the test
    // stops before it uses the template.
    const Asset<Object> chest = get<Object>("templates/Chest");
    ASSERT_EQ(chest.state(), AssetState::Loaded) << log->text();
    for (int i = 0; i < 2; ++i) { // a second copy has movements of its own
        Object& made = copy(*chest);
        // Only the sound has to be started by hand.
        made.get<AudioSource>()->play();
        engine->advance(0); // all show their first moment
        engine->advance(0.25);
        EXPECT_NEAR(made.get<AudioSource>()->position(), 0.25, 0.001);
        engine->advance(0.25);
        // After half a second each is halfway: the lid from 0 to 10, the scale from 1 to 3, the
        // shine from 0 to 4. Children keep the order of the template.
        EXPECT_NEAR(made.child(0)->localPosition().x, 5, 0.001f);
        EXPECT_NEAR(made.localScale().x, 2, 0.001f);
        EXPECT_NEAR(made.child(1)->localPosition().y, 2, 0.001f);
    }
    EXPECT_EQ(log->text(), "");
}

} // namespace
} // namespace eng
