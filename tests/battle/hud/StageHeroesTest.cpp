#include "battle/hud/StageHeroes.h"

#include "battle/agents/AgentService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/StagePlayer.h"
#include "cards/CharacterService.h"
#include "designer/AllRoots.h"

namespace Corvane {
namespace {

/// By the fire after a lost battle.
bool Sits(const eng::Asset<eng::Model>& hero)
{
    std::vector<eng::ModelRenderer*> renderers;
    for (const eng::Object* root : AllRoots())
        if (const auto* stage = root->below<StageHeroes>())
            stage->object().below(renderers);
    return std::ranges::count(renderers, hero.get(), &eng::ModelRenderer::model) == 1;
}

TEST(StageHeroes, HaveFoughtBefore)
{
    StagePlayer player;
    const auto priestModel = eng::load<eng::Model>("models/hero-priest"),
               mageModel = eng::load<eng::Model>("models/hero-mage"),
               sisterModel = eng::load<eng::Model>("models/sister");
    player.OfferFirst({"Priest"});
    const auto sister = Named<CharacterSettingId>("Items/CharacterCollection/Sister");
    player.Service<IInventoryController>().ClaimReward({{ItemSettingsID(sister.GetGuid())}});
    player.Service<CharacterService>().EquipCharacter(sister);
    player.Begin();
    const auto priest = Named<UnitSettingId>("Items/Units/Priest");
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            return player.InBattle<AgentService>().IsUnitSpawned(priest);
        },
        "the priest", 600);
    player.InBattle<WallDefendedBase>().Kill();
    player.WaitUntil([&] { return player.Scenery() == "Lose"; }, "the end", 600);
    player.Wait(1);
    EXPECT_TRUE(Sits(sisterModel)) << "she leads";
    EXPECT_TRUE(Sits(priestModel));
    EXPECT_FALSE(Sits(mageModel)) << "nobody else fought";
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
