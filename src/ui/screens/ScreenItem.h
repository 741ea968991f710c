#pragma once

#include "engine/tasks/Cancel.h"
#include "ui/screens/IScreenLoader.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/ScreenView.h"

#include <memory>

namespace Corvane {

class IContext;

/// One screen of a scene: loads it, gives it and its widgets the scene's context, and takes them through
/// being shown, covered and closed. Callers of a show wait on it for what becomes of the screen.
class ScreenItem final : public IWidgetProvider, public std::enable_shared_from_this<ScreenItem> {
public:
    ScreenItem(const ScreenSettingID& id, IContext& context, IScreenLoader& loader, eng::Object& parent);

    const ScreenSettingID& GetScreenId() const { return m_ScreenId; }
    ScreenView* GetScreen() const { return m_Screen.get(); } // none until it is initialized

    // --- waits of those who asked for it; they end too when the screen is gone
    eng::Task<ScreenView*> WaitForShow();
    eng::Task<ScreenView*> WaitForHide();
    eng::Task<ScreenView*> WaitWhileOnTop();

    // --- its life
    /// Loads the screen, once; `willShow` keeps it from being unloaded until it has been shown.
    eng::Task<> Initialize(bool willShow);
    eng::Task<> SetupBeforeShow(const DependencyLocator& dataDelivery);
    void DeInitialize(); // also while it loads: that is cancelled
    bool IsInitialized() const { return m_Initialized; }

    // --- the scene's activation
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery);
    void Activate();
    void DeActivate();
    void OnUpdate(float time);

    // --- showing and hiding, all by its holder
    enum class Place { Keep, Change }; // among the pictures of the other screens
    enum class Again { OnlyFlags, Forced }; // for screens that are visible already
    void BeginOperation() { m_ShowIsRunning = true; }
    void EndOperation() { m_ShowIsRunning = m_WillShow = false; }
    void ShowInstant(bool willBeOnTop, int positionFromTop, Place place, Again again = Again::OnlyFlags);
    eng::Task<> ShowAsync(bool onTop);
    void SetNotOnTop() { m_TopScreen = false; }
    void ScreenWillChange();
    void BeforeHide(bool stayOnStack, int positionFromTop);
    void HideInstant(bool stayOnStack, int positionFromTop);
    eng::Task<> HideAsync(bool stayOnStack, int positionFromTop); // cleans up in any case
    eng::Task<bool> OnCanHideScreen(bool isTopScreen);

    bool IsValid() const { return m_Screen.exists(); }
    bool IsVisible() const { return m_Visible; }
    bool IsTransparent() const { return m_Screen && m_Screen->IsTransparent(); }
    bool ShowScreensUnder() const { return m_Screen && m_Screen->ShowScreensUnder(); }
    bool IsInUse() const { return m_Closing || m_WillShow; } // though it isn't on the stack
    void SetClosing(bool closing) { m_Closing = closing; }

    // --- IWidgetProvider
    eng::Task<> RegisterAll(eng::Object& tree) override;
    void DestroyWidget(eng::Object& tree) override;

private:
    using Fade = eng::Task<> (ScreenWidget::*)();

    eng::Task<> Load();
    eng::Task<> Start(eng::Handle<eng::Component> part); // gives a screen or widget its context
    eng::Task<> Register(eng::Handle<ScreenWidget> widget);
    eng::Task<> FadeWidgets(Fade fade);
    void End(eng::Component& part); // takes the context back
    void Show(bool willBeOnTop, int positionFromTop, Place place, Again again);
    void Hide(bool stayOnStack, int positionFromTop);
    void CleanUp();
    void Forget(const ScreenWidget& widget) override;
    template <class Call> void ForEachWidget(Call&& call);

    ScreenSettingID m_ScreenId;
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
    bool m_ShowIsRunning = false;
    bool m_IsScreenOnStack = false;
    bool m_Closing = false;
    bool m_WillShow = false;
};

} // namespace Corvane
