#pragma once

#include "engine/tasks/Cancel.h"
#include "ui/screens/IScreenLoader.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/OpenScreen.h"
#include "ui/screens/ScreenView.h"

#include <memory>

namespace Corvane {

class IContext;

/// One screen of a scene: loads it, gives it and its widgets the scene's context, and takes them through
/// being shown, covered and closed.
class ScreenItem final : public IWidgetProvider, public std::enable_shared_from_this<ScreenItem> {
public:
    ScreenItem(
        const ScreenSettingID& id, int copy, IContext& context, IScreenLoader& loader, eng::Object& parent);

    const ScreenSettingID& GetScreenId() const { return m_ScreenId; }
    int Copy() const { return m_Copy; }
    ScreenView* GetScreen() const { return m_Screen.get(); } // none until it is initialized

    eng::Task<ScreenView*> WaitWhileOnTop(); // ends too when the screen is gone

    // --- its life
    /// Loads the screen, once; `willShow` keeps it from being unloaded until it has been shown.
    eng::Task<> Initialize(bool willShow);
    eng::Task<> SetupBeforeShow(OpenScreen visit); // once for each visit, and again with other data
    void DeInitialize(); // also while it loads: that is cancelled
    bool IsInitialized() const { return m_Initialized; }

    // --- the scene's activation
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery);
    void Activate();
    void DeActivate();
    void OnUpdate(float time);

    // --- showing and hiding, all by its holder
    void Show(int positionFromTop); // 0: on top
    eng::Task<> FadeIn();
    void ScreenWillChange();
    enum class Visit {
        Stays, // it is only covered
        Ends, // it is cleaned up
    };
    void BeforeHide(Visit visit, int positionFromTop);
    eng::Task<> FadeOut();
    void Hide(Visit visit, int positionFromTop);
    eng::Task<bool> OnCanHideScreen(bool isTopScreen);

    const SceneryVisit& CurrentVisit() const { return m_Visit; } // none when it's closed
    bool HasFadedIn() const { return m_HasFadedIn; } // and not away since
    bool IsValid() const { return m_Screen.exists(); }
    bool IsVisible() const { return m_Visible; }
    bool IsTransparent() const { return m_Screen && m_Screen->IsTransparent(); }
    bool ShowScreensUnder() const { return IsTransparent() && m_Screen->ShowScreensUnder(); }
    bool IsInUse() const { return m_Visible || m_WillShow; } // though it may not be open

    // --- IWidgetProvider
    eng::Task<> RegisterAll(eng::Object& tree) override;
    void DestroyWidget(eng::Object& tree) override;

private:
    using WidgetFade = eng::Task<> (ScreenWidget::*)();
    using ScreenFade = eng::Task<> (ScreenView::*)();

    eng::Task<> Load();
    eng::Task<> Start(eng::Handle<eng::Component> part); // gives a screen or widget its context
    eng::Task<> Register(eng::Handle<ScreenWidget> widget);
    eng::Task<> Fade(ScreenFade screen, WidgetFade widgets);
    void ShowWidget(ScreenWidget& widget) const;
    void End(eng::Component& part); // takes the context back
    void CleanUp();
    void Forget(const ScreenWidget& widget) override;
    template <class Call> void ForEachWidget(Call&& call);

    ScreenSettingID m_ScreenId;
    int m_Copy;
    IContext& m_Context;
    IScreenLoader& m_ScreenLoader;
    eng::Handle<eng::Object> m_Parent;
    eng::Handle<ScreenView> m_Screen;
    std::vector<eng::Handle<ScreenWidget>> m_Widgets; // in the order of their registration
    int m_WalksThroughWidgets = 0; // empty places stay in the list meanwhile

    eng::Task<> m_Loading;
    eng::CancelSource m_End;
    bool m_Initialized = false;
    bool m_WasShown = false; // widgets that come later are set up at once
    bool m_Visible = false;
    bool m_TopScreen = false;
    bool m_WillShow = false; // it's loaded for that
    bool m_HasFadedIn = false;
    bool m_IsNew = false; // set up, and not shown since
    SceneryVisit m_Visit; // that it is set up for
    SceneryData m_Data; // ... and with
};

} // namespace Corvane
