/*
 * Opens, switches and closes scenes in a test game whose scene files are written to a temporary
 * folder. Scenes derived from TestScene register a Witness, which logs each step of its scene into
 * a shared string. Open clears that string, loads, waits until all is finished and returns what
 * was logged, so the tests compare whole sequences. SetUp opens Hall first, and each test starts
 * from there.
 */
#include "framework/scenes/SceneService.h"

#include "TestGame.h"
#include "core/Messages.h"
#include "engine/objects/Scene.h"
#include "framework/IActivate.h"
#include "framework/scenes/BaseScene.h"
#include "framework/scenes/SceneSetting.h"

#include <filesystem>
#include <fstream>

namespace Corvane {
namespace {

std::string s_Seen;
std::vector<float> s_Progress; // as the loading scene hears it
const MessageChannel<> ROLL_CALL("ROLL_CALL");

/// Tells what the scene service does with its scene: + opened, > shown, < left, - closed; and ! that it hears
/// the roll call.
class Witness final : public IStarteableWithContext, public IActivate {
    void OnStart(IContext& context) override
    {
        // Kept as text because most of the later callbacks get no context to ask.
        m_Scene = context.Service<IScene>().GetSceneId().ToString();
        s_Seen += "+" + m_Scene + " ";
        // Nothing here unsubscribes; the roll call in the first test checks that closed scenes
        // have stopped listening.
        Messages::Subscribe(ROLL_CALL, {this, &Witness::Answer});
    }
    void Answer() { s_Seen += "!" + m_Scene + " "; }
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override
    {
        // Only the loading scene listens to the progress. The others don't ask for the operation,
        // which Require would insist on.
        if (m_Scene == "Curtain")
            dataDelivery.Require<ILoadingOperation>()->ProgressChanged.add(&Witness::Hear);
        return eng::finished();
    }
    static void Hear(float progress)
    {
        // Repeated values are dropped, so the list holds changes only.
        if (s_Progress.empty() || s_Progress.back() != progress)
            s_Progress.push_back(progress);
    }
    void Activate() override { s_Seen += ">" + m_Scene + " "; }
    void DeActivate() override { s_Seen += "<" + m_Scene + " "; }
    void OnFinish(IContext&) override { s_Seen += "-" + m_Scene + " "; }
    std::string m_Scene;
};

class TestScene : public BaseScene {
    DESCRIBED(TestScene, BaseScene)
    void RegisterServices(ServiceFactory& services) override { services.Add(std::make_unique<Witness>()); }
};
class Hall final : public TestScene {
    DESCRIBED(Hall, TestScene)
};
class Yard final : public TestScene {
    DESCRIBED(Yard, TestScene)
};
class Cellar final : public TestScene {
    DESCRIBED(Cellar, TestScene)
};
class Curtain final : public TestScene {
    DESCRIBED(Curtain, TestScene)
};
// Has a scene file like the others, but throws while it registers its services, so opening it
// fails halfway.
class Ruin final : public BaseScene {
    DESCRIBED(Ruin, BaseScene)
    void RegisterServices(ServiceFactory&) override
    {
        throw eng::Error(eng::ErrorKind::InvalidData, "the ruin has no door");
    }
};

struct SceneServiceTest : testing::Test {
    // Must stay first: the game is built on this folder, and the members after it use the game.
    // Add writes into the folder too.
    const TemporaryFolder Assets;
    TestGame Game{Assets.Path()};
    SceneService& Scenes = Game.Service<SceneService>();
    // Within the fixture these names mean the setting ids and hide the scene classes of the same
    // name.
    SceneSettingId Hall = Add("Hall"), Yard = Add("Yard"), Cellar = Add("Cellar"), Ruin = Add("Ruin");

    void SetUp() override
    {
        Game.Settings<SceneSettingsCollection>().InitScene = Hall;
        Game.Run(Scenes.InitFirstScene());
        Game.Run(Scenes.StartFirstScene());
        s_Seen.clear();
    }
    SceneSettingId Add(const char* name)
    {
        std::filesystem::create_directories(Assets.Path() + "/scenes");
        // The scene's only object holds one element named like the scene class, so the name given
        // to Add must be that of a described class.
        std::ofstream(Assets.Path() + "/scenes/" + name + ".xml")
            << "<scene><object><" << name << "/></object></scene>";
        auto& setting = Game.Add<SceneSetting>(name);
        setting.SceneName = name;
        return setting;
    }
    std::string Open(const SceneRequest& request)
    {
        s_Seen.clear();
        Game.Run(Scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
        return s_Seen;
    }
    bool IsOpen(const char* name) const { return eng::Scenes::current().find(name) != nullptr; }
};

constexpr LoadingType Alone = LoadingType::OnlyThisAndAdditiveAreLoaded;

TEST_F(SceneServiceTest, OpensLeavesAndClosesScenesInOrder)
{
    // Without Alone the old scene is left but not closed: there is no "-Hall", and its root is
    // merely inactive.
    EXPECT_EQ(Open({Yard}), "<Hall +Yard >Yard ");
    const eng::Scene& hall = *eng::Scenes::current().find("Hall");
    EXPECT_FALSE(hall.roots().front()->isActive());

    s_Seen.clear();
    Game.Run(Scenes.SwitchToScene({Hall}));
    // No "+Hall" this time, as it was still open.
    EXPECT_EQ(s_Seen, "<Yard >Hall ");
    EXPECT_TRUE(hall.roots().front()->isActive());
    EXPECT_EQ(&eng::Scenes::current().active(), &hall);

    // Hall isn't asked for and is closed. Yard is, so it stays open beside Cellar without being
    // shown.
    EXPECT_EQ(Open({Cellar, {Yard}, Alone}), "<Hall -Hall +Cellar >Cellar ");
    EXPECT_FALSE(IsOpen("Hall"));
    EXPECT_TRUE(IsOpen("Yard"));
    s_Seen.clear();
    Messages::Publish(ROLL_CALL);
    // Cellar answers first although it subscribed after Yard.
    EXPECT_EQ(s_Seen, "!Cellar !Yard ") << "services of closed scenes listen no more";
    // The scenes beside the main one count too: with Yard in the request all is as wanted, without
    // it something differs.
    EXPECT_FALSE(Scenes.ShouldDoSomething({Cellar, {Yard}, Alone}));
    EXPECT_TRUE(Scenes.ShouldDoSomething({Cellar, {}, Alone}));
    EXPECT_EQ(Open({Cellar, {}, Alone}), "") << "it is shown already";
}

TEST_F(SceneServiceTest, CoversLongLoadsAndTellsHowFarTheyAre)
{
    // The settings are handed out as const, so giving Yard a loading scene takes a cast.
    const_cast<SceneSetting&>(*Yard.GetSettings()).LoadingScene = Add("Curtain");
    // The curtain is shown before Hall is left and goes only once Yard is shown, so there is
    // always something to see.
    EXPECT_EQ(Open({Yard, {}, Alone}), "+Curtain >Curtain <Hall -Hall +Yard >Yard <Curtain -Curtain ");
    EXPECT_FALSE(IsOpen("Curtain"));
    EXPECT_EQ(s_Progress, (std::vector{0.25f, 0.5f, 0.75f, 1.f})); // closing, then opening in three parts
}

TEST_F(SceneServiceTest, StaysWhereItWasWhenASceneCantBeOpened)
{
    const SceneOperation load = Scenes.LoadScene({Ruin}, ISceneService::Switch::Yes);
    // Both tasks must carry the error, whichever of them a caller waits for.
    for (const eng::Task<>& wait : {load.Initialized, load.Finished}) {
        try {
            Game.Run(wait);
            ADD_FAILURE() << "it can't be opened";
        } catch (const eng::Error& error) {
            EXPECT_STREQ(error.what(), "the ruin has no door");
        }
    }
    // Hall was left before the failure; it is shown again without being opened anew.
    EXPECT_EQ(s_Seen, "<Hall >Hall ");
    EXPECT_EQ(Scenes.GetCurrentSceneId(), Hall);
    EXPECT_FALSE(IsOpen("Ruin"));

    EXPECT_EQ(Open({Yard, {Ruin}, Alone}), "<Hall -Hall +Yard >Yard ") << "one beside it is only left out";
    EXPECT_FALSE(IsOpen("Ruin"));
    // Here the old scene isn't kept, so after the failure there is none to return to. That is why
    // the next log begins without a "<".
    EXPECT_THROW(Open({Ruin, {}, Alone}), eng::Error);
    EXPECT_EQ(Open({Hall}), "+Hall >Hall ") << "it goes on from nowhere";
}

TEST_F(SceneServiceTest, LetFingersMoveEquallyFarOnEveryDisplay)
{
    struct Case {
        const char* Why;
        float DotsPerInch, Pixels;
    };
    // The distance is 10 pixels at 160 dots per inch and grows with them: 480 gives 30. 1600 would
    // give 100 and is held at 80, 40 would give 2.5 and is raised to 5.
    const Case cases[] = {
        {"the usual display", 160, 10},
        {"three times as fine", 480, 30},
        {"it doesn't say", 0, 10},
        {"never more than this", 1600, 80},
        {"never less than this", 40, 5},
    };
    for (const Case& c : cases) {
        eng::App::current().setDotsPerInch(c.DotsPerInch);
        // The new density is looked at after a scene change. Asking for the scene already shown
        // would change nothing, so the cases alternate between two.
        Open({Scenes.GetCurrentSceneId() == Hall ? Yard : Hall});
        EXPECT_EQ(eng::Canvases::current().pointers().dragThreshold(), c.Pixels) << c.Why;
    }
}

} // namespace
} // namespace Corvane
