/*
 * Plays battles to their end and counts the models on the stage behind the result. After a defeat
 * these are the character and the units that fought, after a victory the pieces of the player's
 * own wall. CountOnStage does the counting for both tests.
 */
#include "battle/hud/StageHeroes.h"

#include "battle/TimberWall.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "cards/CharacterService.h"
#include "designer/AllRoots.h"

namespace Corvane {
namespace {

/// Behind the result of a battle.
ptrdiff_t CountOnStage(const eng::Asset<eng::Model>& model)
{
    // Collects the renderers below every StageHeroes in all roots and compares their model by
    // pointer, so the model to count has to be the loaded asset itself and not a copy.
    std::vector<eng::ModelRenderer*> renderers;
    for (const eng::Object* root : AllRoots())
        if (const auto* stage = root->below<StageHeroes>())
            stage->object().below(renderers);
    return std::ranges::count(renderers, model.get(), &eng::ModelRenderer::model);
}

TEST(StageHeroes, HaveFoughtBefore)
{
    StagePlayer player;
    // The mage is never brought into the battle; his model shows that strangers stay away.
    const auto priestModel = eng::load<eng::Model>("models/hero-priest"),
               mageModel = eng::load<eng::Model>("models/hero-mage"),
               sisterModel = eng::load<eng::Model>("models/sister");
    player.OfferFirst({"Priest"});
    const auto sister = Named<CharacterSettingId>("Items/CharacterCollection/Sister");
    // The sister has to be owned before she can be equipped, and both happen before the battle
    // begins.
    player.Service<IInventoryController>().ClaimReward({{ItemSettingsID(sister.GetGuid())}});
    player.Service<CharacterService>().EquipCharacter(sister);
    player.Begin();
    const auto priest = Named<UnitSettingId>("Items/Units/Priest");
    // Screens are answered at every poll, or the battle would stand still behind the first choice.
    // The wall may only be killed once the priest is on the field, since he has to have fought.
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            return player.InBattle<AgentService>().IsUnitSpawned(priest);
        },
        "the priest", 600);
    player.InBattle<WallDefendedBase>().Kill();
    player.WaitUntil([&] { return player.Scenery() == "Lose"; }, "the end", 600);
    player.Wait(1);
    EXPECT_EQ(CountOnStage(sisterModel), 1) << "she leads";
    EXPECT_EQ(CountOnStage(priestModel), 1);
    EXPECT_EQ(CountOnStage(mageModel), 0) << "nobody else fought";
    EXPECT_EQ(player.Errors, "");
}

TEST(StageHeroes, CheerOnThePlayersOwnWall)
{
    StagePlayer player;
    const auto stone = eng::load<eng::Model>("models/wall"),
               timber = eng::load<eng::Model>("models/wall-timber");
    // Has to come before Begin, so that the battle starts with this wall.
    DefendWithTimber(player);
    player.Begin();
    player.WaitUntil(
        [&] {
            if (player.IsChoosing())
                player.ChooseCard();
            return player.Scenery() == "Win";
        },
        "the victory", 600);
    player.Wait(1);
    // Six pieces of the timber model and none of the stone one: the stage doesn't fall back on the
    // usual wall.
    EXPECT_EQ(CountOnStage(timber), 6);
    EXPECT_EQ(CountOnStage(stone), 0);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
