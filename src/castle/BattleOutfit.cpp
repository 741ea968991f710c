#include "castle/BattleOutfit.h"

#include "cards/ICharacterService.h"
#include "castle/ICastleSkinService.h"
#include "castle/IWallService.h"
#include "framework/IContext.h"

namespace Corvane {

BattleOutfit GetBattleOutfit(const IContext& context)
{
    const auto nameOf = [](const auto& id) { return id.IsEmpty() ? std::string() : id.ToString(); };
    const auto& wall = context.Service<IWallService>();
    return {.CastleSkin = nameOf(context.Service<ICastleSkinService>().GetEquipped()),
        .WallSkin = nameOf(wall.GetEquipped()),
        .Character = nameOf(context.Service<ICharacterService>().GetEquippedCharacter()),
        .WallLevel = wall.GetWallLevel()};
}

} // namespace Corvane
