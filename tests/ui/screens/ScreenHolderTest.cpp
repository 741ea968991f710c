#include "ui/ScreenFixture.h"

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
        Run(holder->InitializeScreen(ScreenId(name)));
        Run(holder->ShowAsync(ScreenId(name), ScreenHolder::At::Top));
    }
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
        holder->TearDown();
        engine.advance(0.1);
    }
}

TEST_F(ScreenHolderTest, ClosesOneAfterTheOther)
{
    for (const char* name : {"A", "B", "C", "D"})
        Show(name);
    seen.clear();
    const eng::Task<> first = holder->Close(ScreenId("D"), ScreenHolder::Closing::Normal);
    const eng::Task<> second = holder->Close(ScreenId("C"), ScreenHolder::Closing::Normal);
    Run(second);
    EXPECT_EQ(seen, "C+ D- D. B+ C- C. ");
    EXPECT_FALSE(first.pending());
    EXPECT_EQ(holder->Visible(), "B ");
}

TEST_F(ScreenHolderTest, ClosesAllAboveAScreenWithoutShowingThoseBetween)
{
    for (const char* name : {"A", "B", "C", "D"})
        Show(name);
    seen.clear();
    Run(holder->CloseUntil(ScreenId("A"), ScreenHolder::Closing::Fast));
    EXPECT_EQ(seen, "B. C. A+ D- D. ");
}

TEST_F(ScreenHolderTest, AScreenMayRefuseUnlessTheCloseIsFast)
{
    Show("A");
    Show("B");
    dynamic_cast<TestScreen&>(*holder->GetTopOnStack()).Refuses = true;
    Run(holder->Close(ScreenId("B"), ScreenHolder::Closing::Normal));
    EXPECT_TRUE(holder->IsOnTop(ScreenId("B")));
    Run(holder->Close(ScreenId("B"), ScreenHolder::Closing::Fast));
    EXPECT_TRUE(holder->IsOnTop(ScreenId("A")));
}

TEST_F(ScreenHolderTest, UnloadsOnlyScreensThatNobodyUses)
{
    Show("A");
    Run(holder->CacheScreens({ScreenId("cached")}));
    Run(holder->InitializeScreen(ScreenId("coming")));
    holder->UnloadUnusedScreens();
    EXPECT_NE(seen.find("cached0"), std::string::npos);
    EXPECT_EQ(seen.find("coming0"), std::string::npos);
    EXPECT_EQ(seen.find("A0"), std::string::npos);
}

TEST_F(ScreenHolderTest, LeavingWhileAScreenLoadsCancelsIt)
{
    const eng::Task<> load = holder->InitializeScreen(ScreenId("A"));
    engine.advance(0.1);
    holder->TearDown();
    EXPECT_THROW(Run(load), eng::Error);
    engine.advance(0.1);
    EXPECT_EQ(holder->GetTransform().childCount(), 0);
}

} // namespace
} // namespace Corvane
