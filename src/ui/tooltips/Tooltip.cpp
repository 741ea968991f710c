/*
 * Shows the scenery that the settings name for tooltips, handing it the data; without a valid one
 * nothing happens.
 */
#include "ui/tooltips/Tooltip.h"

#include "framework/IContext.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void ShowTooltip(IContext& context, TooltipScreenSceneryData told)
{
    const ScenerySettingId& scenery = context.Settings<GameScenerySettingCollection>().TooltipScenery;
    if (scenery.IsValid())
        context.Service<ISceneryService>().Show(scenery, {std::move(told)});
}

} // namespace Corvane
