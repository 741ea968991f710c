/*
 * Gives a stage player coins, raises the wall and equips a skin for it.
 */
#pragma once

#include "battle/run/StagePlayer.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

/// High enough for the snares that it lays by itself.
inline void DefendWithTimber(StagePlayer& player)
{
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Coins"), 100'000}});
    auto& wall = player.Service<WallSkinService>();
    constexpr int WithSnares = 5;
    // A refused upgrade ends the loop too, so it can't spin for ever below level 5.
    while (wall.GetWallLevel() < WithSnares && wall.UpgradeWall()) { }
    const auto timber = Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Ironwood");
    wall.BuySkin(timber);
    wall.SetEquipped(timber);
}

} // namespace Corvane
