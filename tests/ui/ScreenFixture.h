#pragma once

#include "engine/app/Engine.h"
#include "framework/Context.h"
#include "settings/SettingsManager.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/ScreenHolder.h"

#include <gtest/gtest.h>
#include <map>

namespace Corvane {

/// Data that a screen is opened with.
struct Greeting : Locatable {
    explicit Greeting(std::string text)
        : Text(std::move(text))
    {
    }
    std::string Text;
};

/// Tells `Seen` what happens to it. Its setting's name says how it behaves: with a small first letter the
/// world shows through, "... alone" hides the screens below, "... broken" fails to get ready, "... lost" to
/// load.
class TestScreen final : public ScreenView, public IInitializeWithContextAsync {
    DESCRIBED(TestScreen, ScreenView)
public:
    static std::string Seen;
    bool Refuses = false;
    std::string Heard;

    void Behave(const std::string& name);
    IWidgetProvider& Provider() const { return Widgets(); }

private:
    void Tell(const char* what) const { Seen += object().name() + what + " "; }
    eng::Task<> InitializeAsync(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool) override { Tell("+"); }
    void OnHide(bool, bool) override { Tell("-"); }
    void OnCleanUp(bool destroyed) override { Tell(destroyed ? "!" : "."); }
    eng::Task<> OnFadeOut() override;
    eng::Task<bool> OnCanHideScreen(bool isTopScreen) override;
};

/// A scene's screens without any templates.
class TestScreenHolder final : public ScreenHolder {
    DESCRIBED(TestScreenHolder, ScreenHolder)
public:
    void Start(IContext& context, IPerformanceService* performance = nullptr);
    std::string Visible() const; // the names of what is seen, the top screen last

private:
    void attached() override { m_ScreenRootTransform = &eng::create("root", &object()); }
};

struct ScreenFixture : testing::Test {
    eng::Engine engine{{}};
    Context context;

    void SetUp() override;
    void TearDown() override { SettingsManager::Unload(); }

    template <class T> T Run(const eng::Task<T>& task)
    {
        while (task.pending())
            engine.advance(0.1);
        return task.operator co_await().await_resume();
    }
    ScreenSettingID ScreenId(const std::string& name);
    static SceneryVisit NewVisit() { return std::make_shared<char>(); }

private:
    std::map<std::string, ScreenSettingID> m_ScreenIds;
};

} // namespace Corvane
