/*
 * Shows the details scenery and passes it the card as a ShownBonusAbility. When cards are switched
 * off or no valid scenery is set, it returns without a report.
 */
#include "abilities/bonus/BonusDetails.h"

#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

void OpenBonusDetails(const IContext& context, const BonusAbilitySettingId& card)
{
    const auto& common = context.Settings<BonusAbilityCommonSetting>();
    if (common.ServiceEnabled && common.BonusDetailsSceneryId.IsValid(Report::Silent))
        context.Service<ISceneryService>().Show(common.BonusDetailsSceneryId, {ShownBonusAbility(card)});
}

} // namespace Corvane
