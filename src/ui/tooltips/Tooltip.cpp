#include "ui/tooltips/Tooltip.h"

#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void ShowTooltip(IContext& context, TooltipScreenSceneryData told)
{
    const ScenerySettingId& scenery
        = context.Settings().Require<GameScenerySettingCollection>()->TooltipScenery;
    if (scenery.IsValid())
        context.Services().Require<ISceneryService>()->Show(scenery, {std::move(told)});
}

bool LiesOnButton(const eng::Object& object)
{
    for (const eng::Object* at = &object; at; at = at->parent())
        if (const auto* button = at->get<eng::Button>(); button && button->isInteractable())
            return true;
    return false;
}

} // namespace Corvane
