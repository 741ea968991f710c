#include "ui/screens/ScreenHolder.h"

#include "engine/app/Engine.h"
#include "framework/Context.h"
#include "settings/SettingsManager.h"
#include "ui/screens/ScreenSetting.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

std::string s_Seen; // what happened to the screens, in order

/// Answers questions at once, and takes half a second to fade out.
class TestScreen final : public ScreenView, public IInitializeWithContextAsync {
    DESCRIBED(TestScreen, ScreenView)
public:
    bool Refuses = false;
    void Become(bool transparent, bool showsUnder)
    {
        m_IsTransparentScreen = transparent;
        m_ShowScreensUnder = showsUnder;
    }

private:
    void Tell(const char* what) const { s_Seen += object().name() + what + " "; }
    eng::Task<> InitializeAsync(IContext&) override { co_await eng::nextFrame(); }
    void OnShow(bool) override { Tell("+"); }
    void OnHide(bool, bool) override { Tell("-"); }
    void OnCleanUp(bool destroyed) override { Tell(destroyed ? "!" : "."); }
    eng::Task<> OnFadeOut() override { co_await eng::delay(0.5); }
    eng::Task<bool> OnCanHideScreen(bool) override { co_return !Refuses; }
};

class TestLoader final : public IScreenLoader {
    eng::Task<ScreenView*> LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent) override
    {
        co_await eng::nextFrame();
        const std::string& name = id->GetName();
        eng::Object& object = eng::create(name, parent.get());
        object.setActive(false);
        auto& screen = object.add<TestScreen>();
        // small letters let the world through, and "alone" ones hide the screens below
        screen.Become(std::islower(name[0]), !name.ends_with("alone"));
        co_return &screen;
    }
    void UnloadScreen(const ScreenSettingID& id) override { s_Seen += id->GetName() + "0 "; }
};

struct ScreenHolderTest : testing::Test {
    eng::Engine engine{{}};
    Context context;
    ScreenHolder* holder = nullptr;

    void SetUp() override
    {
        SettingsManager::LoadSetting(0, SettingsManager::Source::Defaults);
        s_Seen.clear();
        holder = &eng::create("screens").add<TestHolder>();
        holder->SetUp(context, std::make_unique<TestLoader>(), nullptr);
    }
    void TearDown() override
    {
        holder->TearDown();
        SettingsManager::Unload();
    }

    class TestHolder final : public ScreenHolder {
        DESCRIBED(TestHolder, ScreenHolder)
        void attached() override { m_ScreenRootTransform = &eng::create("root", &object()); }
    };

    template <class T> T Run(const eng::Task<T>& task)
    {
        while (task.pending())
            engine.advance(0.1);
        return task.operator co_await().await_resume();
    }
    ScreenSettingID Id(const std::string& name)
    {
        auto& id = m_Ids[name];
        if (id.IsEmpty())
            id = SettingsManager::Add<ScreenSetting>(name);
        return id;
    }
    void Show(const std::string& name)
    {
        Run(holder->InitializeScreen(Id(name)));
        Run(holder->ShowAsync(Id(name), ScreenHolder::At::Top));
    }
    std::string Visible() const
    {
        std::string names;
        for (const eng::Object* screen : holder->GetTransform().children())
            if (screen->isActive())
                names += screen->name() + " ";
        return names;
    }

private:
    std::map<std::string, ScreenSettingID> m_Ids;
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
        EXPECT_EQ(Visible(), c.Seen);
        holder->TearDown();
        engine.advance(0.1);
    }
}

TEST_F(ScreenHolderTest, ClosesOneAfterTheOther)
{
    for (const char* name : {"A", "B", "C", "D"})
        Show(name);
    s_Seen.clear();
    const eng::Task<> first = holder->Close(Id("D"), ScreenHolder::Closing::Normal);
    const eng::Task<> second = holder->Close(Id("C"), ScreenHolder::Closing::Normal);
    Run(second);
    EXPECT_EQ(s_Seen, "C+ D- D. B+ C- C. ");
    EXPECT_FALSE(first.pending());
    EXPECT_EQ(Visible(), "B ");
}

TEST_F(ScreenHolderTest, ClosesAllAboveAScreenWithoutShowingThoseBetween)
{
    for (const char* name : {"A", "B", "C", "D"})
        Show(name);
    s_Seen.clear();
    Run(holder->CloseUntil(Id("A"), ScreenHolder::Closing::Fast));
    EXPECT_EQ(s_Seen, "B. C. A+ D- D. ");
}

TEST_F(ScreenHolderTest, AScreenMayRefuseUnlessTheCloseIsFast)
{
    Show("A");
    Show("B");
    dynamic_cast<TestScreen&>(*holder->GetTopOnStack()).Refuses = true;
    Run(holder->Close(Id("B"), ScreenHolder::Closing::Normal));
    EXPECT_TRUE(holder->IsOnTop(Id("B")));
    Run(holder->Close(Id("B"), ScreenHolder::Closing::Fast));
    EXPECT_TRUE(holder->IsOnTop(Id("A")));
}

TEST_F(ScreenHolderTest, UnloadsOnlyScreensThatNobodyUses)
{
    Show("A");
    Run(holder->CacheScreens({Id("cached")}));
    Run(holder->InitializeScreen(Id("coming")));
    holder->UnloadUnusedScreens();
    EXPECT_NE(s_Seen.find("cached0"), std::string::npos);
    EXPECT_EQ(s_Seen.find("coming0"), std::string::npos);
    EXPECT_EQ(s_Seen.find("A0"), std::string::npos);
}

TEST_F(ScreenHolderTest, LeavingWhileAScreenLoadsCancelsIt)
{
    const eng::Task<> load = holder->InitializeScreen(Id("A"));
    engine.advance(0.1);
    holder->TearDown();
    EXPECT_THROW(Run(load), eng::Error);
    engine.advance(0.1);
    EXPECT_EQ(holder->GetTransform().childCount(), 0);
}

} // namespace
} // namespace Corvane
