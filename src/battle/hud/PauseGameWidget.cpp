#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Lets the battle stand under another screen.
class PauseGameWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PauseGameWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(ScenerySettingId, m_Scenery);
    GameplayService* m_GameplayService = nullptr;

    void Initialize(IContext& context) override
    {
        m_GameplayService = context.Services().Require<GameplayService>();
        m_Button->SetListener({this, &PauseGameWidget::OnClicked});
    }
    void OnClicked() { m_GameplayService->OpenSceneryInGameplay(m_Scenery); }
};

} // namespace Corvane
