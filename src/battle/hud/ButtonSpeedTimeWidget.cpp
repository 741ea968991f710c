#include "battle/GameplayCommonSetting.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Shows the game's speed and makes it faster, or slow again behind the fastest.
class ButtonSpeedTimeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ButtonSpeedTimeWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<TextHandler>, m_Value);

    void Initialize(IContext&) override
    {
        m_Button->SetListener({this, &ButtonSpeedTimeWidget::ClickButton});
        Service<GameService>().SpeedChanged.add({this, &ButtonSpeedTimeWidget::OnSpeedChanged});
    }
    void OnShow(bool) override { OnSpeedChanged(Service<GameService>().CurrentGameSpeed()); }

    void OnSpeedChanged(float speed)
    {
        if (Service<GameService>().GameRunning()) // pauses leave the speed at which the game goes on
            m_Value->SetText(eng::formatForPlayer("{0:N1}x", speed));
    }

    void ClickButton()
    {
        if (!Service<GameService>().GameRunning() || Service<GameService>().FastForward())
            return;
        const MatchData* match = Service<GameplayService>().GetMatchData();
        const LocalizedTermId& hint = Settings<GameplayCommonSetting>().m_ClearStageForSpeedUnlock;
        if (match && !match->WasAlreadyFinished) // otherwise it already was the fastest
            Service<IFlyOverManager>().Hint(hint.GetTranslation());
    }
};

} // namespace Corvane
