#pragma once

#include "engine/tasks/Task.h"
#include "engine/ui/Group.h"
#include "framework/UsesContext.h"
#include "ui/screens/Follower.h"

namespace Corvane {

class IWidgetProvider;

/// The root of a screen's template. Its scene's holder loads it when it is first asked for, shows and hides
/// it, and keeps it for the next time. Heirs override the hooks; with IInitializeWithContext and its like
/// they are also called once, after the template has loaded.
class ScreenView : public eng::Component, public virtual Locatable, public UsesContext, protected Follower {
    DESCRIBED(ScreenView, eng::Component)
protected:
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    FIELD(bool, m_IsTransparentScreen) = false; // what lies under it shows
    FIELD(bool, m_ShowScreensUnder)
        = true; // for transparent ones: screens under it stay as well as the world

public:
    bool IsTransparent() const { return m_IsTransparentScreen; }
    bool ShowScreensUnder() const { return m_ShowScreensUnder; }
    bool IsOnStack() const { return m_ScreenOnStack; }
    eng::Task<> WaitForHide() const; // until it has left the stack

protected:
    /// In `OnShow`: has the player just come, or is he back from a page above? His lists stay where they
    /// were.
    bool HasJustCome() const { return m_HasJustCome; }

    // In the order of their calls.
    virtual eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery); // take copies of the data
    virtual void OnShow(bool isOnTop) { static_cast<void>(isOnTop); }
    virtual void OnStackChange(bool visible, int positionFromTop)
    {
        static_cast<void>(visible), static_cast<void>(positionFromTop);
    }
    virtual eng::Task<> OnFadeIn() { return eng::finished(); } // once it's seen, and after each fade-out
    virtual void OnUpdate(float time, bool isTopScreen)
    {
        static_cast<void>(time), static_cast<void>(isTopScreen);
    }
    virtual void OnScreenWillChange() { } // it's on top, and another will be
    virtual eng::Task<bool> OnCanHideScreen(bool isTopScreen); // its veto against being closed
    virtual void OnBeforeHide(bool stayOnStack, bool isOnTop)
    {
        static_cast<void>(stayOnStack), static_cast<void>(isOnTop);
    }
    virtual eng::Task<> OnFadeOut() { return eng::finished(); }
    /// What the player has seen or got is settled here, though another page only covers it: he may never come
    /// back. Who closes it then hides nothing any more: what lasts for a visit begins in `OnSetupBeforeShow`
    /// and ends in `OnCleanUp`.
    virtual void OnHide(bool stayOnStack, bool isOnTop)
    {
        static_cast<void>(stayOnStack), static_cast<void>(isOnTop);
    }
    virtual void OnCleanUp(bool destroyed)
    {
        static_cast<void>(destroyed);
    } // left the stack, or is destroyed

    IWidgetProvider& Widgets() const { return *m_WidgetProvider; }
    /// What stands in the world behind the screen: seen as long as the screen is, and gone when it's closed.
    eng::Object& AddToWorld(const eng::Object& model);
    template <class T> T& AddToWorld(const T& model) { return *AddToWorld(model.object()).template get<T>(); }
    void destroyed() override;

private:
    friend class ScreenItem;
    void ShowWorld(bool isSeen) const;
    void RemoveWorld();
    void CleanUp();

    std::vector<eng::Handle<eng::Object>> m_World;

    IWidgetProvider* m_WidgetProvider = nullptr;
    bool m_ScreenOnStack = false;
    bool m_HasJustCome = false;
};

} // namespace Corvane
