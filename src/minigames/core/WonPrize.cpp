/*
 * Claims a step's reward and starts showing it without waiting for the end, with the castle
 * display if the step's first item belongs to a castle skin.
 */
#include "minigames/core/WonPrize.h"

#include "abilities/loot/ClaimedReward.h"
#include "castle/wall/CastleSkinService.h"

namespace Corvane {

bool TakePrize(IContext& context, BaseMiniGameBehaviour& game, size_t step)
{
    const auto& castles = context.Service<CastleSkinService>();
    const CastleSkinSettingsId castle = castles.GetSkinOf(game.GetChestRewards(step).front().Sid);
    const std::optional<RewardInfo> won = game.ClaimBigReward(step);
    if (!won)
        return false;
    eng::detach(castle.IsEmpty() ? ShowReward(context, *won) : castles.ShowWonCastle(castle, *won));
    return true;
}

} // namespace Corvane
