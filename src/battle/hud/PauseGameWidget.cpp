#include "battle/run/GameplayService.h"
#include "framework/IContext.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Lets the battle stand and opens a screen, such as the one that asks whether to leave.
class PauseGameWidget final : public ActionButtonWidget {
    DESCRIBED(PauseGameWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);

    eng::Task<> Act() override
    {
        Service<GameplayService>().OpenSceneryInGameplay(m_Scenery);
        return eng::finished();
    }
};

} // namespace Corvane
