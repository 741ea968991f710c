/*
 * Sets up the gameplay scene for tests and pictures and moves its time forward by hand. The
 * constructor loads the scene and a stage, gives the wall 1000 health and prepares the agents; the
 * spawn methods then load what they need and place it at once. After that nothing moves until
 * Advance is called, which drives the engine and the battle services in fixed steps. The
 * destructor takes the battle down while the game still exists.
 */
#include "battle/TestRange.h"

#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/units/SpawnPointData.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/field/ArenaSpawner.h"
#include "battle/field/FieldDescription.h"
#include "framework/scenes/ISceneService.h"
#include "inventory/IInventoryController.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {

TestRange::TestRange()
{
    auto& scenes = Game.Service<ISceneService>();
    const SceneRequest request{
        Named<SceneSettingId>("Scenes/GameplayScene"), {}, LoadingType::OnlyThisAndAdditiveAreLoaded};
    Game.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
    // Service<T>() looks into this context, so the scene must have finished loading before the
    // first call of it below.
    m_Scene = Game.Service<IContextProvider>().GetCurrentSceneContext();

    Game.WaitFor(
        Service<ArenaSpawner>().LoadStage(Named<StageSettingId>("Gameplay/Castles/Stages/01 Wheat Fields")));
    Service<FieldDescription>().Initialize(FieldType::Basic);
    // The resource names its maximum by attribute id, and the attribute added below carries the
    // value for the same id. The two live in different lists, so this reference survives the
    // second emplace_back.
    ResourceSetup& health = m_WallAttributes.Resources.emplace_back();
    health.Rgi = Named<ResourceGroupId>("AttributeSystem/Common#Health");
    health.Attr = Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health");
    ItemAttribute& most = m_WallAttributes.Attributes.emplace_back();
    most.Sid = health.Attr;
    most.V = 1000;
    Service<WallDefendedBase>().Initialize({m_WallAttributes, eng::Guid::random()}, *m_Scene);
    Service<AgentService>().PrepareGameplay();
    Game.WaitFor(Service<IFlyOverManager>().AllocateCache());
}

TestRange::~TestRange()
{
    Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::Yes);
    Service<AgentService>().GameplayEnd();
    Service<WallDefendedBase>().DeInitialize();
}

void TestRange::SpawnUnit(const char* name, eng::Vec3 position)
{
    auto& inventory = Service<IInventoryController>();
    const auto id = Named<ItemSettingsID>("Items/Units/" + std::string(name));
    // The unit is spawned by the uid of an owned item, so one is claimed first and then looked up.
    inventory.ClaimReward({{id, 1}});
    const int uid = inventory.GetFirstItemByID(id)->ItemUID();
    Game.WaitFor(Service<AgentService>().AllocateUnit(uid));
    Service<AgentService>().SpawnUnit(uid, 0, {position});
}

void TestRange::SpawnEnemy(const char* name, eng::Vec3 position)
{
    const auto id = Named<EnemySettingId>("Enemies setting/Classes/" + std::string(name));
    Game.WaitFor(Service<AgentService>().AllocateEnemy(id));
    Service<AgentService>().SpawnEnemy(id, position);
}

void TestRange::Advance(double seconds)
{
    constexpr float Step = 0.02f;
    // Rounding keeps a quotient just below a whole number from losing a step: 0.3 seconds are 15
    // steps. Less than half a step, or a negative time, moves nothing.
    for (auto frames = std::lround(seconds / 0.02); frames > 0; --frames) {
        Game.Engine->advance(0.02);
        Service<WallDefendedBase>().OnUpdate(Step);
        Service<ProjectileManager>().OnUpdate(Step);
        Service<AgentService>().OnUpdate(Step);
        Service<ParticleManager>().OnUpdate(Step);
    }
}

} // namespace Corvane
