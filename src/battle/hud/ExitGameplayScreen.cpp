#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// The battle stands. The player goes on, or leaves with a share of the reward.
class ExitGameplayScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ExitGameplayScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Place); // "Stage 3 · Old Mill"
    FIELD(eng::Handle<GuiButton>, m_ExitButton);

    void Initialize(IContext&) override
    {
        m_ExitButton->SetListener({this, &ExitGameplayScreen::ExitGameplay});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        if (const MatchData* match = Service<GameplayService>().GetMatchData())
            m_Place->SetText(match->Host->GetTitle(*match) + " · " + match->Host->GetPlace(*match));
        return eng::finished();
    }
    void ExitGameplay()
    {
        Service<GameplayService>().LeaveGameplay();
    } // the run shows the result above this screen
};

} // namespace Corvane
