/*
 * Runs the scenery manager against two scenes made of test screens and checks where showing,
 * closing and the back key lead. The fixture registers its fake services, starts the manager and
 * adds the sceneries. Tests then send requests through `Sceneries()` and drive the engine with
 * `Run` or `Settle`, since nothing moves on by itself. Results are read from the visible screens,
 * the manager's stack, the listener's text and the crash count.
 */
#include "ui/sceneries/SceneryManager.h"
#include "core/ICrashService.h"
#include "engine/input/Input.h"
#include "ui/ScreenFixture.h"
#include "ui/sceneries/InputBlockingService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Two scenes that are loaded from the start, each with its screens.
class TestScenes final : public ISceneService {
public:
    SceneSettingId Hub{eng::Guid::random()}, Battle{eng::Guid::random()};
    TestScreenHolder *HubScreens, *BattleScreens;
    bool BattleIsDamaged = false; // it makes room for itself, and then can't be loaded

    explicit TestScenes(IContext& context)
        : HubScreens(&eng::create("hub").add<TestScreenHolder>())
        , BattleScreens(&eng::create("battle").add<TestScreenHolder>())
        , m_Current(Hub)
    {
        HubScreens->Start(context);
        BattleScreens->Start(context);
    }

private:
    SceneSettingId GetCurrentSceneId() const override { return m_Current; }
    ScreenHolder* GetScreenHolder(const SceneSettingId& id) const override
    {
        // Null for an id of neither scene, which includes the empty one that a damaged load leaves
        // in `m_Current`.
        return id == Hub ? HubScreens : id == Battle ? BattleScreens : nullptr;
    }
    bool ShouldDoSomething(const SceneRequest&) const override { return false; }
    SceneOperation LoadScene(const SceneRequest& request, Switch switchToScene) override
    {
        if (BattleIsDamaged && request.SceneId == Battle) {
            // No scene is current from here until another load or switch sets one. The promise has
            // failed before its task is handed out, so both halves of the operation carry the
            // error from the start.
            m_Current = {};
            const eng::Promise<> load;
            load.fail(std::make_exception_ptr(eng::Error(eng::ErrorKind::InvalidData, "damaged")));
            return {load.task(), load.task()};
        }
        // Without the switch the old scene stays current until SwitchToScene is called.
        if (switchToScene == Switch::Yes)
            m_Current = request.SceneId;
        return {};
    }
    eng::Task<> SwitchToScene(const SceneRequest& request) override
    {
        // The scene becomes current a frame later, so a caller that doesn't wait for the task
        // still finds the old one.
        co_await eng::nextFrame();
        m_Current = request.SceneId;
    }
    SceneSettingId m_Current;
};

class TestTime final : public ITimeService {
    // A fixed moment, so that no result depends on the day of the run.
    eng::DateTime UtcNow() const override { return eng::DateTime(2026, 12, 23); }
    eng::TimeSpan TimeZoneOffset() const override { return {}; }
    eng::TimeSpan TimeSinceStartUp() const override { return {}; }
    eng::DateTime FirstStartTimeUtc() const override { return {}; }
    void SetServerTimeUtc(eng::DateTime) override { }
    std::string GetLocalizedTime(eng::TimeSpan, bool, int) const override { return {}; }
};

class TestCrashes final : public ICrashService {
public:
    // Errors that were reported here. Tests of a smooth run expect zero, which also catches
    // failures that no awaited task would show.
    int Count = 0;

private:
    void LogService(const ServiceDiagnosticsSnapshot&) override { }
    void LogException(
        const std::exception_ptr&, std::string_view, const eng::Thing*, ExceptionBehaviour) override
    {
        ++Count;
    }
};

class Listener final : public ISceneryState {
public:
    std::string Heard;

private:
    void OnFirstScenery(const ScenerySettingId& top) override { Heard += "first " + top->GetName() + "; "; }
    void OnSceneryChange(const ScenerySettingId&, const ScenerySettingId& top) override
    {
        Heard += "to " + top->GetName() + "; ";
    }
    void OnSceneryClose(const ScenerySettingId&, const ScenerySettingId& top) override
    {
        Heard += "back to " + top->GetName() + "; ";
    }
};

struct SceneryManagerTest : ScreenFixture {
    // Members are destroyed in reverse order, so the manager goes before the services that it was
    // given.
    DependencyLocator services;
    std::unique_ptr<TestScenes> scenes;
    TestTime time;
    TestCrashes crashes;
    InputBlockingService blocking;
    SceneryManager manager;
    Listener listener;

    ScenerySetting *hub, *shop, *battle, *result, *quit, *broken;

    void SetUp() override
    {
        ScreenFixture::SetUp();
        context.SetServices(&services);
        scenes = std::make_unique<TestScenes>(context);
        // The manager is handed nothing but the context, so the fakes have to be registered before
        // it is initialised.
        for (Locatable* service : std::initializer_list<Locatable*>{scenes.get(), &time, &crashes, &blocking})
            services.Register(*service);
        manager.Initialize(context);
        manager.OnStart(context);
        manager.RegisterStateListener(listener);
        hub = &Add("Hub", scenes->Hub);
        shop = &Add("Shop", scenes->Hub);
        battle = &Add("Battle", scenes->Battle);
        result = &Add("Result", scenes->Battle);
        // The end of the name makes its screen fail while it gets ready.
        broken = &Add("Screen broken", scenes->Battle);
        // The small first letter lets the screen below show through, hence "Hub quit" in the test
        // of the back key. It has no scene of its own, which AnyScene permits.
        quit = &Add("quit", {});
        quit->AnyScene = true;
    }
    void TearDown() override
    {
        // The screens go first, because the fixture's TearDown unloads the settings that they were
        // opened with.
        scenes->HubScreens->ScreenHolder::TearDown();
        scenes->BattleScreens->ScreenHolder::TearDown();
        ScreenFixture::TearDown();
    }
    ScenerySetting& Add(const std::string& name, const SceneSettingId& scene)
    {
        // The scenery and its screen get different names: the listener hears "Hub scenery", while
        // Visible() gives "Hub".
        auto& setting = SettingsManager::Add<ScenerySetting>(name + " scenery");
        setting.SceneId = scene;
        setting.ScreenId = ScreenId(name);
        return setting;
    }
    ISceneryService& Sceneries() { return manager; }
    TestScreen& Show(const ScenerySetting& scenery, SceneryData data = {})
    {
        // Run rethrows the error of a failed show, so EXPECT_THROW can be put around this call.
        return dynamic_cast<TestScreen&>(*Run(Sceneries().Show(scenery, std::move(data)).WaitForShow()));
    }
    std::string Visible() const
    {
        // The hub's screens stand left of the bar, the battle's right of it. "| Battle " thus also
        // says that the hub shows nothing.
        return scenes->HubScreens->Visible() + "| " + scenes->BattleScreens->Visible();
    }
    void Settle()
    {
        // Takes at least one step, so a request that was only just made gets a chance to start
        // before the manager is asked.
        do
            engine.advance(0.1);
        while (manager.IsProcessRunning());
    }
};

TEST_F(SceneryManagerTest, GoesToAnotherSceneAndBack)
{
    Show(*hub);
    Show(*shop);
    EXPECT_EQ(Show(*battle, {Greeting("to arms")}).Heard, "to arms");
    EXPECT_EQ(Visible(), "| Battle ");
    Show(*result);
    // Closes Result, Battle and Shop in one go. The listener hears a single "back to" for it, with
    // the hub as the new top.
    Run(Sceneries().CloseUntil(*hub, ISceneryService::Included::No));
    EXPECT_EQ(Visible(), "Hub | ");
    EXPECT_EQ(manager.GetSceneryStack(), std::vector<ScenerySettingId>{*hub});
    EXPECT_EQ(listener.Heard,
        "first Hub scenery; to Hub scenery; to Shop scenery; to Battle scenery; to Result scenery; "
        "back to Hub scenery; ");
    EXPECT_EQ(crashes.Count, 0);
}

TEST_F(SceneryManagerTest, TheBackKeyClosesTheTopAndAsksAtTheBottom)
{
    hub->HasCloseScenery = true;
    hub->CloseSceneryId = *quit;
    Show(*hub);
    Show(*shop);
    const auto pressBack = [&] {
        eng::Input::current().feedKey(eng::Key::Escape, true);
        eng::Input::current().feedKey(eng::Key::Escape, false);
        engine.advance(0.1);
        // The fixture calls the manager's update by hand, after the engine has taken in the key.
        manager.OnUpdate(0.1f);
        Settle();
    };
    {
        // Blocks the key until the end of this scope; the next press comes after it and closes the
        // shop.
        const eng::Subscription block = blocking.Block(IInputBlockingService::Blocks::BackOnly);
        pressBack();
        EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*shop))
            << "while something blocks it, nothing closes";
    }
    pressBack();
    EXPECT_EQ(Visible(), "Hub | ");
    // The hub is the last one left. Instead of closing, it opens the scenery named by
    // CloseSceneryId.
    pressBack();
    EXPECT_EQ(Visible(), "Hub quit | ");
    pressBack();
    EXPECT_EQ(Visible(), "Hub | ") << "the question closes like any other";
    // With an empty CloseSceneryId the back key closes the shop as if the flag weren't set.
    shop->HasCloseScenery = true; // and names none
    Show(*shop);
    pressBack();
    EXPECT_EQ(Visible(), "Hub | ");
}

TEST_F(SceneryManagerTest, AFailedShowLeavesThePlayerWhereHeWas)
{
    Show(*hub);
    // Moved into the current scene, so that the screen is what fails and no change of scene is
    // involved.
    broken->SceneId = scenes->Hub;
    const ShowSceneryOperation failed = Sceneries().Show(*broken);
    const eng::Task<ScreenView*> wait = failed.WaitForShow();
    // The block is there as soon as Show returns, before the engine has taken a step.
    EXPECT_TRUE(blocking.IsInputBlocked());
    try {
        Run(wait);
        ADD_FAILURE() << "the wait ends";
    } catch (const eng::Error&) {
        EXPECT_FALSE(eng::isCancelled(std::current_exception())) << "but not the game";
    }
    // The wait may end before the manager is done with the failure, so the state is checked only
    // after this.
    Settle();
    EXPECT_EQ(crashes.Count, 1);
    EXPECT_FALSE(blocking.IsInputBlocked());
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*hub));
    EXPECT_EQ(Visible(), "Hub | ");
    Show(*shop); // and the next one works
    EXPECT_EQ(Visible(), "Shop | ");
}

TEST_F(SceneryManagerTest, ClosesWhatIsStillOnItsWay)
{
    Show(*hub);
    Sceneries().Show(*battle);
    Sceneries().Show(*result); // waits for its turn
    // Result is closed before it was ever opened. Nobody waits for the close, so it is detached
    // and Settle carries it through.
    eng::detach(Sceneries().Close(*result));
    Settle();
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*battle));
}

TEST_F(SceneryManagerTest, WhenASceneCantBeOpenedTheOldOneIsLoadedAgain)
{
    Show(*hub);
    scenes->BattleIsDamaged = true;
    // The failed load has left no current scene, so the hub can be seen below only if its scene
    // was brought back.
    EXPECT_THROW(Show(*battle), eng::Error);
    Settle();
    EXPECT_EQ(Visible(), "Hub | ");
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*hub));
    Show(*shop);
    EXPECT_EQ(Visible(), "Shop | ");
}

TEST_F(SceneryManagerTest, DataOpenTheirOwnVisitWhateverIsOpen)
{
    Show(*hub);
    TestScreen& screen = Show(*shop, {Greeting("first")});
    // No data, no new visit: the same screen is returned and the stack still holds just Hub and
    // Shop.
    EXPECT_EQ(&Show(*shop), &screen) << "without any, the open one stays";
    EXPECT_EQ(manager.GetSceneryStack().size(), 2u);

    // With data each call adds a visit, although the scenery is already open. The stack becomes
    // Hub, Shop, Shop, Shop, the last three with "first", "second" and "third".
    const eng::Task<ScreenView*> second = Sceneries().Show(*shop, {Greeting("second")}).WaitForHide();
    const eng::Task<ScreenView*> third = Sceneries().Show(*shop, {Greeting("third")}).WaitForHide();
    Settle();
    const auto top = [&] { return dynamic_cast<const TestScreen&>(*manager.GetTopScreen()).Heard; };
    EXPECT_EQ(top(), "third");
    Run(Sceneries().CloseTopScenery());
    engine.advance(0.1);
    EXPECT_EQ(top(), "second");
    // The shop remains in sight with the earlier data, yet the wait for the third visit is over:
    // it belongs to the visit, not to the screen.
    EXPECT_FALSE(third.pending());
    EXPECT_TRUE(second.pending()) << "each waits for its own";
    Run(Sceneries().CloseTopScenery());
    engine.advance(0.1);
    EXPECT_FALSE(second.pending());
    EXPECT_EQ(top(), "first");
    EXPECT_EQ(Visible(), "Shop | ");
}

TEST_F(SceneryManagerTest, WhatWasCoveredComesBackAsItWas)
{
    Show(*hub);
    TestScreen& screen = Show(*shop, {Greeting("first")});
    Show(Add("reward alone", scenes->Hub), {Greeting("coins")});
    // The hub is also at the bottom of the stack, but this adds a second visit on top. Two closes
    // are therefore needed, one for it and one for the reward, to get back to the shop.
    Show(*hub);
    // Cleared after the shop was covered, so what follows tells of the way back alone: "Shop+" is
    // its show, "Shop." would be a clean-up.
    TestScreen::Seen.clear();
    Run(Sceneries().CloseTopScenery());
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(Visible(), "Shop | ");
    EXPECT_EQ(screen.Heard, "first");
    EXPECT_EQ(TestScreen::Seen.find("Shop."), std::string::npos) << "it wasn't left meanwhile";
    EXPECT_NE(TestScreen::Seen.find("Shop+"), std::string::npos);
}

TEST_F(SceneryManagerTest, DataForTheOpenSceneryShowItAnew)
{
    Show(*hub);
    TestScreen& screen = Show(*shop);
    TestScreen::Seen.clear();
    // The shop is already the top, so nothing has to close. The data alone cause the hide and the
    // show, with no clean-up in between and no new entry in the stack.
    Run(Sceneries().CloseUntil(*shop, ISceneryService::Included::No, {Greeting("news")}));
    EXPECT_EQ(screen.Heard, "news");
    EXPECT_EQ(TestScreen::Seen, "Shop- Shop+ ");
    EXPECT_EQ(manager.GetSceneryStack().size(), 2u);
}

TEST_F(SceneryManagerTest, AScreenMayRefuseToClose)
{
    Show(*hub);
    TestScreen& screen = Show(*shop);
    screen.Refuses = true;
    // A refusal is no error: the task ends normally and the shop stays.
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(Visible(), "Shop | ");
    Run(Sceneries().CloseUntil(*hub, ISceneryService::Included::No));
    EXPECT_EQ(Visible(), "Hub | ") << "but not to leaving it altogether";
}

TEST_F(SceneryManagerTest, TheWayBackDoesntGrowInCircles)
{
    for (int round = 0; round < 4; ++round)
        for (const ScenerySetting* scenery : {hub, shop, result})
            Show(*scenery);
    // Twelve shows in all, of which at most six may be remembered.
    EXPECT_LE(manager.GetSceneryStack().size(), 6u);
    EXPECT_EQ(listener.Heard.find("back to"), std::string::npos) << "it's the way on";
    EXPECT_EQ(crashes.Count, 0);
}

TEST_F(SceneryManagerTest, PagesBelowAreOpenedOnTheWayBack)
{
    ScenerySetting& album = Add("Album", {});
    album.AnyScene = true;
    ScenerySetting& gift = Add("Gift", {});
    gift.AnyScene = gift.AddStackPathBefore = true;
    // Put below the gift, in this order. The stack reads Hub, Battle, Shop, Album, Gift, and the
    // closes below walk it from the end.
    gift.AddStackPathSceneries = {*shop, album};
    Show(*hub);
    Show(*battle);
    Show(gift);
    EXPECT_EQ(Visible(), "| Gift ");
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(Visible(), "| Album ") << "in the scene of the page that led to it";
    Run(Sceneries().CloseTopScenery());
    // Shop belongs to the hub's scene, so this close changes the scene, and the next one changes
    // it back for Battle.
    EXPECT_EQ(Visible(), "Shop | ");
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(Visible(), "| Battle ");
    EXPECT_EQ(crashes.Count, 0);
}

TEST_F(SceneryManagerTest, WeakDevicesMayLoadASceneInAnotherWay)
{
    const SceneSettingId sky(eng::Guid::random()), clouds(eng::Guid::random());
    battle->SceneLoadingScheme = LoadingType::AdditivelyLoadThisAndAdditive;
    battle->LLScheme = LoadingType::OnlyThisAndAdditiveAreLoaded;
    battle->AdditiveScenes = {sky, clouds};
    battle->LowAdditiveScenes = {sky};
    const auto scheme = [&](bool isWeak) { return battle->GetScheme(isWeak); };
    EXPECT_TRUE(battle->GetAdditiveScenes(false).empty()) << "not without HasPreloadScenes";
    battle->HasPreloadScenes = true;
    EXPECT_EQ(scheme(true), battle->SceneLoadingScheme) << "it has no other way yet";
    EXPECT_EQ(battle->GetAdditiveScenes(true), battle->AdditiveScenes);
    // Turns on the low variants of both the scheme and the additive scenes, and for weak devices
    // only.
    battle->HasLowLevelScheme = true;
    EXPECT_EQ(scheme(true), battle->LLScheme);
    EXPECT_EQ(scheme(false), battle->SceneLoadingScheme);
    EXPECT_EQ(battle->GetAdditiveScenes(true), battle->LowAdditiveScenes);
    EXPECT_EQ(battle->GetAdditiveScenes(false), battle->AdditiveScenes);
}

TEST_F(SceneryManagerTest, AsksOnlyAtItsLastVisitAndRemembersAnotherInItsPlace)
{
    hub->HasCloseScenery = hub->OnlyLastInstance = true;
    hub->CloseSceneryId = *quit;
    ScenerySetting& welcome = Add("Welcome", scenes->Hub);
    welcome.OnlyForInitLoad = true;
    // The stack gets the hub's id in place of Welcome's, so the entry at the bottom counts as a
    // visit to the hub.
    welcome.RegisterSceneryId = *hub;
    Show(welcome);
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*hub));
    Show(*shop);
    Show(*hub);
    // The stack is Hub, Shop, Hub. The upper hub closes without asking because another visit lies
    // below; the lower one is the last and opens the question.
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*shop)) << "it is open below";
    Run(Sceneries().CloseTopScenery());
    Run(Sceneries().CloseTopScenery());
    EXPECT_EQ(manager.GetTopScenery(), ScenerySettingId(*quit));
}

} // namespace
} // namespace Corvane
