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

    void Initialize(IContext&) override { m_Button->SetListener({this, &PauseGameWidget::OnClicked}); }
    void OnClicked() { Service<GameplayService>().OpenSceneryInGameplay(m_Scenery); }
};

} // namespace Corvane
