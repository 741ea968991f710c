/*
 * Measures a crowded frame of battle, once as median time and once as allocations. A CrowdedField
 * starts a headless game, loads the gameplay scene and a stage, gives the wall endless health and
 * fills the pools; from then on Advance moves the game, updates the battle's services by hand and
 * tops up enemies and shots, so that the load stays level. The two measurements differ in how long
 * the field runs beforehand. Settings are changed in place, which has to happen before the pools
 * are filled.
 */
#include "Allocations.h"
#include "Measure.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/effects/ParticleSetting.h"
#include "battle/field/ArenaSpawner.h"
#include "battle/field/FieldDescription.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"
#include "framework/GameMessageChannels.h"
#include "framework/scenes/ISceneService.h"
#include "ui/flyovers/IFlyOverManager.h"

#include <algorithm>

namespace {

using namespace Corvane;

/// 256 enemies, under 64 shots of all kinds and their effects.
class CrowdedField {
public:
    // The order counts. Service looks things up in m_Scene, so the scene has to be loaded before
    // its first call; AddShots needs the wall's attack agent, and m_Kinds from AddEnemies. The
    // frames beforehand go through the same Advance as the measured ones.
    explicit CrowdedField(int framesBefore)
    {
        m_Game.WaitForFirstScenery();
        auto& scenes = m_Game.Service<ISceneService>();
        const SceneRequest request{
            Named<SceneSettingId>("Scenes/GameplayScene"), {}, LoadingType::OnlyThisAndAdditiveAreLoaded};
        m_Game.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
        m_Scene = m_Game.Service<IContextProvider>().GetCurrentSceneContext();
        m_Game.WaitFor(Service<ArenaSpawner>().LoadStage(
            Named<StageSettingId>("Gameplay/Castles/Stages/01 Wheat Fields")));
        Service<FieldDescription>().Initialize(FieldType::Basic);
        // The health resource refers to Max Health, which Endless sets to 1e12, so that the wall
        // doesn't fall during a measurement.
        ResourceSetup& health = m_WallAttributes.Resources.emplace_back();
        health.Rgi = Named<ResourceGroupId>("AttributeSystem/Common#Health");
        health.Attr = Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health");
        m_WallAttributes.Attributes = {Endless(health.Attr)};
        Service<WallDefendedBase>().Initialize({m_WallAttributes, eng::Guid::random()}, *m_Scene);
        Service<AgentService>().PrepareGameplay();
        m_Game.WaitFor(Service<IFlyOverManager>().AllocateCache());
        AddEnemies();
        AddShots();
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, true); // nothing is saved meanwhile
        for (int frame = 0; frame < framesBefore; ++frame)
            Advance();
    }
    // Undoes the setup backwards: first what flies, then the agents, then the wall. m_Game is
    // still there meanwhile, since members are destroyed after this body.
    ~CrowdedField()
    {
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false);
        Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::Yes);
        Service<AgentService>().GameplayEnd();
        Service<WallDefendedBase>().DeInitialize();
    }

    // A step of 0.02 makes 50 frames a second. Topping up comes after the updates, which may have
    // removed enemies or shots, and is part of the measured time.
    void Advance()
    {
        constexpr float Step = 0.02f;
        m_Game.Advance();
        Service<WallDefendedBase>().OnUpdate(Step);
        Service<ProjectileManager>().OnUpdate(Step);
        Service<AgentService>().OnUpdate(Step);
        Service<ParticleManager>().OnUpdate(Step);
        KeepCrowded();
        KeepShooting();
    }
    int Shots() const { return Service<ProjectileManager>().Count(); }

private:
    template <class T> T& Service() const { return m_Scene->Service<T>(); }
    static ItemAttribute Endless(const AttributeSettingId& attribute)
    {
        ItemAttribute endless;
        endless.Sid = attribute;
        endless.V = 1e12;
        return endless;
    }

    /// All kinds of enemies, all but immortal: some still leave, as it is their way.
    void AddEnemies()
    {
        m_Kinds = m_Game.Context().Settings().Require<EnemySettingCollection>()->GetAllSettingIds();
        for (const EnemySettingId& kind : m_Kinds) {
            BaseEnemySetting& setting = Change(kind);
            setting.AttributeData.Attributes.front().V = 1e6; // its health
            setting.AllocateCount = 64;
        }
        // A pass of its own, because a brood can be one of m_Kinds too: in a single loop its own
        // turn could put the 256 back to 64. Pools are filled in a third pass, when the counts are
        // final.
        for (const EnemySettingId& kind : m_Kinds) // there is no end of those whom others bring
            if (const EnemySettingId& brood = kind->SpawningOtherEnemiesEvent.EnemyToSpawn; brood.IsValid())
                Change(brood).AllocateCount = 256;
        for (const EnemySettingId& kind : m_Kinds)
            m_Game.WaitFor(Service<AgentService>().AllocateEnemy(kind));
        KeepCrowded();
    }
    // Brings the number to 256 from either side: those who bring others can push it above, those
    // who leave let it fall. Both loops read the size anew, so they rely on Despawn and SpawnEnemy
    // changing ActiveEnemies at once.
    void KeepCrowded()
    {
        auto& agents = Service<AgentService>();
        while (agents.ActiveEnemies().size() > 256)
            agents.ActiveEnemies().front()->Despawn();
        // m_Spawned runs on for the life of the field, so kinds take turns even when one enemy is
        // replaced at a time. 37 and 19 share no factor, so 19 in a row get 19 columns: number 0
        // stands at x = -9, 1 at 37 % 19 - 9 = 9, 2 at 8. The depth runs from 20 to 20 + 255 / 8 =
        // 51.875 and starts again.
        for (; agents.ActiveEnemies().size() < 256; ++m_Spawned)
            agents.SpawnEnemy(m_Kinds[m_Spawned % m_Kinds.size()],
                {static_cast<float>(m_Spawned * 37 % 19) - 9, 0,
                    20 + static_cast<float>(m_Spawned % 256) / 8});
    }
    /// Of the player, his heroes, his traps and his wall; each kind comes in its turn.
    void AddShots()
    {
        const auto& settings = *m_Game.Context().Settings().Require<AttackActionSettingCollection>();
        const auto& particles = *m_Game.Context().Settings().Require<ParticleSettingCollection>();
        for (size_t i = 0; i < particles.GetChildCount(); ++i)
            const_cast<ParticleSetting&>(particles[i]).CacheAllocationCount = 128;
        const auto isOfEnemy = [this](const AttackActionSettingId& attack) {
            return std::ranges::any_of(m_Kinds, [&](const EnemySettingId& kind) {
                const auto attacks = kind->GetAttacks();
                return std::ranges::find(attacks, attack) != attacks.end();
            });
        };
        auto& wall = Service<WallDefendedBase>().AttackActionAgent();
        for (const AttackActionSettingId& id : settings.GetAllSettingIds()) {
            // The cast gives null for attacks that aren't projectiles; these are left out, like
            // those without a visual or with an enemy as their owner.
            const auto* shot = dynamic_cast<const ProjectileAttackActionSetting*>(&*id);
            if (!shot || shot->Visual.isEmpty() || isOfEnemy(id))
                continue;
            const_cast<ProjectileAttackActionSetting*>(shot)->CacheAllocationCount = 24;
            wall.InitAdditionalAttack(id);
            m_Game.WaitFor(Service<ProjectileManager>().AllocateProjectile(id));
            m_Game.WaitFor(Service<ParticleManager>().AllocateAttack(id));
            m_Shots.push_back(id);
        }
    }
    void KeepShooting()
    {
        constexpr int AtOnce = 8, InFlight = 64;
        auto& wall = Service<WallDefendedBase>().AttackActionAgent();
        // At one projectile an attack, an empty field takes 8 frames to reach 64. The count is
        // read before each attack, so one with several projectiles can carry it past 64. m_Shots
        // mustn't be empty, as its size is the divisor.
        for (int i = 0; i < AtOnce && Service<ProjectileManager>().Count() < InFlight; ++i, ++m_Shot) {
            AttackData data;
            // Steps of 7 modulo 15 visit 15 places between -7 and 7: -7, 0, 7, -1, 6 and so on.
            data.FirePosition = {static_cast<float>(m_Shot * 7 % 15) - 7, 2, 1};
            data.WantedTargetingPosition = data.FirePosition;
            wall.Attacks().SetCurrentTarget(nullptr);
            wall.Attacks().Attack(m_Shots[m_Shot % m_Shots.size()], data, m_Nobody);
        }
    }

    // Declared first, so it outlives the members below.
    HeadlessGame m_Game{{}};
    IContext* m_Scene = nullptr;
    AttributeAgentSetting m_WallAttributes;
    std::vector<EnemySettingId> m_Kinds;
    size_t m_Spawned = 0;
    std::vector<AttackActionSettingId> m_Shots;
    size_t m_Shot = 0;
    EmptyAttackUnit m_Nobody;
};

double FrameMicroseconds()
{
    CrowdedField field(5000); // when most enemies still walk
    std::vector<double> frames;
    for (int frame = 0; frame < 400; ++frame)
        frames.push_back(bench::timeOf<std::micro>([&] { field.Advance(); }));
    // With less than half of the 64 shots the frame would be cheaper than the one meant, so there
    // is no result at all.
    if (field.Shots() < 32)
        throw eng::Error(
            eng::ErrorKind::InvalidState, "only " + std::to_string(field.Shots()) + " shots fly");
    // Puts just the 201st smallest in its place, which is all that is read. As a median it ignores
    // a few slow frames.
    std::ranges::nth_element(frames, frames.begin() + 200);
    return frames[200];
}

/// In the first calm moment of many: pools still grow now and then, and music is read.
double FrameAllocations()
{
    constexpr int Moments = 20, Frames = 400; // 8 seconds each: services do some things once a second
    CrowdedField field(20000); // when everything has been used once
    size_t fewest = SIZE_MAX;
    // Ends at the first moment without allocations, as nothing can be lower; otherwise the lowest
    // of 20 counts.
    for (int moment = 0; moment < Moments && fewest > 0; ++moment) {
        const Allocations taken;
        for (int frame = 0; frame < Frames; ++frame)
            field.Advance();
        fewest = std::min(fewest, taken.since());
    }
    return static_cast<double>(fewest) / Frames;
}

// The 0 is the limit: one allocation in the best moment already gives 1 / 400 = 0.0025, which is
// more.
const bench::Register All{{"battle_frame_us", "us", FrameMicroseconds},
    {"battle_frame_allocations", "allocations", FrameAllocations, 0}};

} // namespace
