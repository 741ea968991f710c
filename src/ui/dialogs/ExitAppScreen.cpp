#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Asks whether the player wants to leave the game. The back key at the very bottom leads here.
class ExitAppScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ExitAppScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Button>, m_YesButton);
    FIELD(eng::Handle<eng::Button>, m_NoButton);

    void Initialize(IContext&) override
    {
        m_YesButton->clicked.add({this, &ExitAppScreen::OnYesClicked});
        m_NoButton->clicked.add({this, &ExitAppScreen::OnNoClicked});
    }
    void OnYesClicked() { eng::App::current().quit(); }
    void OnNoClicked() { eng::detach(Service<ISceneryService>().CloseTopScenery()); }
};

} // namespace Corvane
