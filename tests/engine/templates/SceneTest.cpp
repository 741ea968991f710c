/*
 * Loads small scenes written as XML and checks in which order their objects come to life and
 * leave, which scene is active, and what a failed load leaves behind. The Guest components write
 * each step of their lives to s_Diary, so a single comparison shows the order across scenes. SetUp
 * empties the diary and writes both scene files before each test.
 */
#include "engine/AssetFixture.h"
#include "engine/templates/SceneFile.h"

namespace eng {
namespace {

std::string s_Diary;

class Guest final : public Component {
    // The stored name differs because friend is a keyword of C++ and can't name a field.
    DESCRIBED(Guest, Component)
    FIELD(Handle<Object>, friendHere, storedAs("friend"));

    // Says "meets" if the reference is already filled and its object belongs to a scene. Anna's
    // friend stands after her in the file, so this shows that the objects exist before the first
    // created runs.
    void created() override { tell(friendHere && friendHere->scene() ? "meets " : "misses "); }
    void start() override { tell("starts "); }
    void destroyed() override { tell("leaves "); }
    void tell(const std::string& what) const { s_Diary += what + object().name() + "; "; }
};

struct SceneTest : AssetFixture {
    void SetUp() override
    {
        AssetFixture::SetUp();
        s_Diary.clear();
        write("scenes/Hub.xml", R"(
<scene ambient="#FF0000">
  <object name="Anna"><Guest friend="#ben"/></object>
  <object id="ben" name="Ben"><Guest friend="#ben"/></object>
</scene>)");
        write("scenes/battle/Field.xml", "<scene><object name='Carl'><Guest/></object></scene>");
    }
};

TEST_F(SceneTest, OpensWholeAndReplacesTheOthersInOneFrame)
{
    float progress = 0;
    // The task is kept while the engine advances by hand, so that a single frame can be seen to
    // finish it.
    const Task<Handle<Scene>> loading
        = loadScene("Hub", SceneMode::Replace, [&](float share) { progress = share; });
    engine->advance(0.02);
    EXPECT_EQ(s_Diary, "meets Anna; meets Ben; starts Anna; starts Ben; ");
    ASSERT_FALSE(loading.pending()) << "it ends in the frame in which its objects start";
    EXPECT_EQ(progress, 1);
    const Handle<Scene> hub = run(loading);
    EXPECT_EQ(&Scenes::current().active(), hub.get());
    EXPECT_EQ(Scenes::current().all().size(), 1u);
    EXPECT_EQ(hub->ambient, Colour(1, 0, 0, 1));
    EXPECT_EQ(hub->roots().back()->name(), "Ben");

    s_Diary.clear();
    // Takes Anna out of the fate of her scene, so Ben alone leaves. Carl starts before that: the
    // new scene is open before the old one goes.
    keep(*hub->roots().front());
    const Handle<Scene> field = run(loadScene("scenes/battle/Field"));
    EXPECT_EQ(s_Diary, "misses Carl; starts Carl; leaves Ben; ") << "what is kept stays";
    EXPECT_FALSE(hub);
    EXPECT_EQ(field->name(), "Field");
}

TEST_F(SceneTest, StaysWhileItIsTheLastOne)
{
    const Handle<Scene> hub = run(loadScene("Hub"));
    const Handle<Scene> field = run(loadScene("battle/Field", SceneMode::Add));
    // Adding a scene leaves the active one as it was.
    EXPECT_EQ(&Scenes::current().active(), hub.get());
    // Static, because the listener is a plain function pointer and can't capture a local.
    static Handle<Scene> gone;
    Scenes::current().unloaded.add(+[](Handle<Scene> scene) { gone = scene; });
    EXPECT_TRUE(run(unloadScene(hub)));
    EXPECT_EQ(gone, hub);
    EXPECT_FALSE(hub);
    // The handle is empty by now, and unloading it reports false. The next line is refused for
    // another reason: Field is the last scene open.
    EXPECT_FALSE(run(unloadScene(hub)));
    EXPECT_FALSE(run(unloadScene(field)));
    EXPECT_EQ(Scenes::current().find("Field"), &Scenes::current().active());
}

TEST_F(SceneTest, ThatFailsLeavesTheOpenOnesAlone)
{
    write("scenes/Wrong.xml", "<scene>\n <Guest/>\n <object>\n  <Gast/>\n </object>\n</scene>");
    const Handle<Scene> hub = run(loadScene("Hub"));
    EXPECT_THROW(run(loadScene("Wrong")), Error);
    EXPECT_TRUE(log->tell("Wrong.xml:2: ") && log->tell("Wrong.xml:4: ")) << log->text();
    EXPECT_TRUE(hub->isLoaded());
}

} // namespace
} // namespace eng
