/*
 * Checks which screens a holder shows, hides, cleans up and unloads as the list of open screens
 * changes. The fixture keeps that list in `open`: Show and CloseTop edit it, and Follow hands it
 * to the holder, first to Prepare and then to Open. Results are read from Visible() and from the
 * marks that the test screens leave in `seen`.
 */
#include "device/IPerformanceService.h"
#include "ui/ScreenFixture.h"
#include "ui/screens/ScreenSetting.h"

namespace Corvane {
namespace {

struct ScreenHolderTest : ScreenFixture {
    TestScreenHolder* holder = nullptr;
    std::string& seen = TestScreen::Seen;

    void SetUp() override
    {
        ScreenFixture::SetUp();
        holder = &eng::create("screens").add<TestScreenHolder>();
        holder->Start(context);
    }
    void TearDown() override
    {
        holder->TearDown();
        ScreenFixture::TearDown();
    }
    void Show(const std::string& name)
    {
        // A screen is in the list at most once; showing it again takes out the old entry and adds
        // a new visit at the end.
        std::erase_if(open, [&](const OpenScreen& screen) { return screen.Id == ScreenId(name); });
        open.push_back({ScreenId(name), NewVisit(), {}});
        Follow();
    }
    void CloseTop(int count = 1)
    {
        // The count must not exceed the number of open screens, or the unsigned subtraction wraps
        // around.
        open.resize(open.size() - static_cast<size_t>(count));
        Follow();
    }
    void Follow()
    {
        Run(holder->Prepare(open));
        Run(holder->Open(open));
    }
    std::vector<OpenScreen> open; // what the way back wants
};

TEST_F(ScreenHolderTest, ShowsWhatShowsThroughTheTopScreen)
{
    struct Case {
        const char* Why;
        std::vector<std::string> Open;
        const char* Seen;
    };
    const Case cases[] = {
        {"an opaque one covers all", {"A", "b", "C"}, "C "},
        {"a transparent one shows the next", {"A", "B", "c"}, "B c "},
        {"through two down to the first opaque one", {"A", "B", "c", "d"}, "B c d "},
        {"one that wants to be alone shows the world only", {"A", "b", "c alone"}, "c alone "},
        {"opened again, a screen moves to the top", {"A", "b", "c", "A"}, "A "},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        for (const std::string& name : c.Open)
            Show(name);
        EXPECT_EQ(holder->Visible(), c.Seen);
        // The next case starts from nothing: no screens in the holder, none in the list, and a
        // step of the engine in between.
        holder->TearDown();
        open.clear();
        engine.advance(0.1);
    }
}

TEST_F(ScreenHolderTest, ClosesTheTopAndAllAboveAScreenWithoutShowingThoseBetween)
{
    for (const char* name : {"A", "B", "C", "D", "E"})
        Show(name);
    seen.clear();
    CloseTop();
    // A plus is a show, a minus a hide and a dot a clean-up that keeps the screen.
    EXPECT_EQ(seen, "D+ E- E. ") << "the next one is there before the old one has faded away";
    seen.clear();
    CloseTop(3);
    // C and B were covered, so they are cleaned up with neither a show nor a hide. Only A appears,
    // again before D goes.
    EXPECT_EQ(seen, "C. B. A+ D- D. ");
}

TEST_F(ScreenHolderTest, ScreensThatFadedAwayUnderOneThatWantsToBeAloneComeBack)
{
    Show("A");
    Show("b alone");
    CloseTop();
    EXPECT_EQ(holder->Visible(), "A ");
}

TEST_F(ScreenHolderTest, RestsWhileAnotherSceneIsShown)
{
    for (const char* name : {"A", "b", "c"})
        Show(name);
    open.pop_back();
    // Hides everything without closing it. The list already lacks "c", so the same list brings
    // back just A and b.
    holder->Rest(open);
    EXPECT_EQ(holder->Visible(), "");
    Follow();
    EXPECT_EQ(holder->Visible(), "A b ");
}

TEST_F(ScreenHolderTest, UnloadsOnlyScreensThatNobodyUses)
{
    Show("A");
    Run(holder->CacheScreens({ScreenId("cached")}));
    // Prepared but not opened, which is enough to count as used; only the cached screen may go.
    Run(holder->Prepare({{ScreenId("coming"), NewVisit(), {}}}));
    holder->UnloadUnusedScreens();
    EXPECT_NE(seen.find("cached0"), std::string::npos);
    EXPECT_EQ(seen.find("coming0"), std::string::npos);
    EXPECT_EQ(seen.find("A0"), std::string::npos);
}

TEST_F(ScreenHolderTest, AScreenThatCantBeCachedHoldsNobodyUp)
{
    // Neither the screen that can't load nor the empty id makes the task fail or stops it.
    Run(holder->CacheScreens({ScreenId("lost"), {}, ScreenId("A")}));
    Show("A");
    EXPECT_EQ(holder->Visible(), "A ");
    EXPECT_THROW(Show("lost"), eng::Error) << "who opens it is told";
}

TEST_F(ScreenHolderTest, WeakDevicesKeepOnlyWhatIsOpen)
{
    struct Phone final : IPerformanceService {
        PerformanceDetails Details() const override { return Present; }
        PerformanceDetails ChosenDetails() const override { return Present; }
        void ChooseDetails(PerformanceDetails) override { }
        eng::Task<> CleanUpMemory(PerformanceDetails) override { return eng::finished(); }
        void Register(IPerformanceChangeListener&) override { }
        void UnRegister(IPerformanceChangeListener&) override { }
        PerformanceDetails Present = PerformanceDetails::High;
    } phone;
    // SetUp started the holder without a performance service; this start supplies one.
    holder->Start(context, &phone);
    auto& setting = const_cast<ScreenSetting&>(*ScreenId("B"));
    setting.m_UnloadByPerformanceOnRemoveFromStack = true;
    setting.m_UnloadPerformance = PerformanceDetails::Low;
    Show("A");
    // The setting asks for unloading at Low. At Medium the closed screen is kept, so the second
    // round opens it once more and then sees it unloaded.
    for (const PerformanceDetails details : {PerformanceDetails::Medium, PerformanceDetails::Low}) {
        phone.Present = details;
        seen.clear();
        Show("B");
        CloseTop();
        EXPECT_EQ(seen.find("B0") != std::string::npos, details == PerformanceDetails::Low);
    }
}

TEST_F(ScreenHolderTest, LeavingWhileAScreenLoadsCancelsIt)
{
    const eng::Task<> load = holder->Prepare({{ScreenId("A"), NewVisit(), {}}});
    // One step, so that the load is under way when the holder is torn down.
    engine.advance(0.1);
    holder->TearDown();
    EXPECT_THROW(Run(load), eng::Error);
    engine.advance(0.1);
    // Nothing of the cancelled screen is left under the holder.
    EXPECT_EQ(holder->GetTransform().childCount(), 0);
}

} // namespace
} // namespace Corvane
