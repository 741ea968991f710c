#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Closes the scenery that is on top.
class CloseButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CloseButtonWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Button>, m_Button);
    FIELD(int, m_BIM) = 300; // milliseconds that the button rests after the close
    ISceneryService* m_SceneryService = nullptr;

    void Initialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_Button->clicked.clear();
        m_Button->clicked.add({this, &CloseButtonWidget::OnClicked});
    }

    void OnClicked() { eng::detach(CloseScreen()); }

    eng::Task<> CloseScreen()
    {
        const eng::Handle<eng::Button> button = m_Button;
        const int rest = m_BIM;
        button->setInteractable(false);
        co_await m_SceneryService->CloseTopScenery(); // ends in any case
        co_await eng::delay(rest / 1000., eng::Clock::Real);
        if (button)
            button->setInteractable(true);
    }
};

} // namespace Corvane
