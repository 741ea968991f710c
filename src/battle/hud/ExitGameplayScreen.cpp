#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// The battle stands. The player goes on, or leaves with a share of the reward.
class ExitGameplayScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ExitGameplayScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_ExitButton);

    void Initialize(IContext&) override
    {
        m_ExitButton->SetListener({this, &ExitGameplayScreen::ExitGameplay});
    }
    void ExitGameplay()
    {
        Service<GameplayService>().LeaveGameplay();
    } // the run shows the result above this screen
};

} // namespace Corvane
