#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "framework/UsesContext.h"
#include "ui/screens/Follower.h"

namespace Corvane {

class IWidgetProvider;

/// A reusable piece of a screen, anywhere below its root. It goes through the screen's life with it: see
/// ScreenView for the hooks.
class ScreenWidget : public eng::Component, public virtual Locatable, public UsesContext, protected Follower {
    DESCRIBED(ScreenWidget, eng::Component)
protected:
    virtual eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery);
    virtual void OnShow(bool isOnTop) { static_cast<void>(isOnTop); }
    virtual eng::Task<> OnFadeIn() { return eng::finished(); }
    virtual void OnUpdate(float time, bool isTopScreen)
    {
        static_cast<void>(time), static_cast<void>(isTopScreen);
    }
    virtual void OnBeforeHide(bool stayOnStack, bool isOnTop)
    {
        static_cast<void>(stayOnStack), static_cast<void>(isOnTop);
    }
    virtual eng::Task<> OnFadeOut() { return eng::finished(); }
    virtual void OnHide(bool stayOnStack, bool isOnTop)
    {
        static_cast<void>(stayOnStack), static_cast<void>(isOnTop);
    }
    virtual void OnCleanUp(bool destroyed) { static_cast<void>(destroyed); }

    IWidgetProvider& Widgets() const { return *m_WidgetProvider; }
    void destroyed() override;

private:
    friend class ScreenItem;
    IWidgetProvider* m_WidgetProvider = nullptr; // none until it is registered
    enum class Stage { Starts, Hidden, Shown } m_Stage = Stage::Starts;
};

} // namespace Corvane
