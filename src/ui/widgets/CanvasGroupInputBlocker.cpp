#include "engine/ui/Group.h"
#include "framework/IContext.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows the controls of its part of the screen as disabled while input is blocked.
class CanvasGroupInputBlocker final : public ScreenWidget {
    DESCRIBED(CanvasGroupInputBlocker, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    eng::Subscription m_Listening;

    void OnShow(bool) override
    {
        m_Listening
            = Service<IInputBlockingService>().Listen({this, &CanvasGroupInputBlocker::UpdateBlockingStatus});
    }
    void OnHide(bool, bool) override { m_Listening.end(); }
    void UpdateBlockingStatus(bool blocking) { m_CanvasGroup->setInteractable(!blocking); }
};

} // namespace Corvane
