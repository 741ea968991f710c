#include "battle/run/GameplayService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/tooltips/TooltipButtonWidget.h"

namespace Corvane {

/// Explains a part of the battle's own screen. The enemies wait while players read.
class TooltipInBattleWidget final : public TooltipButtonWidget {
    DESCRIBED(TooltipInBattleWidget, TooltipButtonWidget)
    void Tell(TooltipScreenSceneryData told) override
    {
        Service<GameplayService>().OpenSceneryInGameplay(
            Settings<GameScenerySettingCollection>().TooltipScenery, {std::move(told)});
    }
};

} // namespace Corvane
