#include "abilities/bonus/BonusAbilityService.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/run/StagePlayer.h"
#include "framework/scenes/ISceneService.h"

namespace Corvane {
namespace {

template <class T> T& InBattle(const Player& player)
{
    const auto& scenes = player.Service<ISceneService>();
    return *scenes.GetSceneContext(scenes.GetCurrentSceneId())->Services().Require<T>();
}

template <class Id> Id Named(const std::string& path)
{
    Id id;
    id.setText(path);
    return id;
}

float SecondsBetweenShots(const AgentService& agents)
{
    const auto seconds = Named<AttributeSettingId>("AttributeSystem/Attributes/Metal Cooldown");
    return static_cast<float>(
        agents.SpawnedUnits().front()->AttackActionAgent().GetAgentAttributePower(seconds));
}

TEST(Cards, BringHeroesAndMakeTheWeaponFaster)
{
    StagePlayer player;
    player.OfferFirst({"Archer", "Greased Winch"});
    player.Begin();
    player.WaitUntil([&] { return player.Scenery() == "CardChoice"; }, "the first choice");
    const int left = player.Run().GetEnemiesLeft();
    player.Wait(5);
    EXPECT_EQ(player.Run().GetEnemiesLeft(), left) << "the battle must stand";

    const auto& agents = InBattle<AgentService>(player);
    player.ChooseCard();
    player.WaitUntil([&] { return agents.IsUnitSpawned(Named<UnitSettingId>("Items/Units/Archer")); },
        "the archer on the wall");
    const float before = SecondsBetweenShots(agents);
    player.WaitUntil([&] { return player.Scenery() == "CardChoice"; }, "the second choice");
    player.ChooseCard();
    player.Wait(1);
    EXPECT_NEAR(SecondsBetweenShots(agents), before - 0.18f * 0.8f, 1e-4f) << "18% of the weapon's own time";

    player.PlayToTheEnd();
    player.BackAtTheHub();
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, NeverHoldUpTheBattleWhenSomethingFails)
{
    struct Case {
        const char* Why;
        std::function<void()> Break;
    };
    const Case cases[] = {
        {"the picked hero has no body",
            [] {
                const_cast<BaseUnitSetting&>(*Named<UnitSettingId>("Items/Units/Archer").operator->())
                    .VisualTemplate
                    = eng::AssetAddress("templates/nowhere");
            }},
        {"the choice has no screen",
            [] {
                const_cast<BonusRollBehaviourSetting&>(
                    *SettingsManager::Get<BonusAbilityCommonSetting>()->WaveBehaviour.operator->())
                    .RollSceneryId
                    = {};
            }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        StagePlayer player;
        player.OfferFirst({"Archer"});
        c.Break();
        player.Begin();
        player.PlayToTheEnd();
        player.BackAtTheHub();
        EXPECT_NE(player.Errors, "");
    }
}

} // namespace
} // namespace Corvane
