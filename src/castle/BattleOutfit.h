#pragma once

#include <string>

namespace Corvane {

class IContext;

/// What the player goes into a battle with, by its names.
struct BattleOutfit {
    std::string CastleSkin, WallSkin, Character;
    int WallLevel;
};

BattleOutfit GetBattleOutfit(const IContext& context); // at this moment

} // namespace Corvane
