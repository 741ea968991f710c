/*
 * Enters a group in the tutorial service's Groups when its screen is shown on top, and takes it
 * out before the screen hides. m_Registered pairs the two, so repeated calls have no effect.
 */
#include "core/Lifecycle.h"
#include "engine/ui/Group.h"
#include "framework/IContext.h"
#include "tutorial/TutorialService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Lets tutorials find a part of its screen while that is on top, to fade it.
class CanvasGroupReference final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CanvasGroupReference, ScreenWidget)
    FIELD(TutorialItemGuidReference, m_GuidReference);
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    TutorialService* m_TutorialService = nullptr;
    bool m_Registered = false;

    void Initialize(IContext& context) override
    {
        m_TutorialService = context.Services().Require<TutorialService>();
    }
    void OnShow(bool isOnTop) override
    {
        // While the screen isn't on top the flag stays untouched, so a later call can still
        // register.
        if (isOnTop && !std::exchange(m_Registered, true))
            m_TutorialService->Groups.Register(m_GuidReference, *m_CanvasGroup);
    }
    void OnBeforeHide(bool, bool) override
    {
        if (std::exchange(m_Registered, false))
            m_TutorialService->Groups.Unregister(m_GuidReference);
    }
    void OnCleanUp(bool destroyed) override
    {
        // For a screen destroyed without being hidden first; after a hide the flag makes this do
        // nothing.
        if (destroyed)
            OnBeforeHide(false, false);
    }
};

} // namespace Corvane
