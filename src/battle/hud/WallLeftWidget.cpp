#include "battle/agents/wall/WallDefendedBase.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How much of the wall is left while cards are chosen: some of them mend it.
class WallLeftWidget final : public ScreenWidget {
    DESCRIBED(WallLeftWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Text);

    void OnShow(bool) override
    {
        auto* wall = Context().Services().Get<WallDefendedBase>();
        object().setActive(wall != nullptr);
        if (wall)
            Follow(wall->HealthChanged, {this, &WallLeftWidget::Refresh}); // other cards may follow at once
    }
    void Refresh()
    {
        const auto& wall = Service<WallDefendedBase>();
        const int64_t health = wall.GetCurrentHealth(),
                      percent = 100 * health / std::max<int64_t>(wall.GetMaxHealth(), 1);
        // 100% only of a whole wall, and 0% only of none.
        m_Text->SetText(eng::percentForPlayer(std::to_string(std::max<int64_t>(percent, health > 0))));
    }
};

} // namespace Corvane
