#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "engine/data/Random.h"

namespace Corvane {

/// Lies there until others hatch from it. The bar above it tells when.
class EggEnemy final : public EnemyBase {
    DESCRIBED(EggEnemy, EnemyBase)
    FIELD(float, m_HatchAnimationTime) = 1; // seconds that the broken shell is seen

    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        constexpr float Near = 28, Far = 34; // units: the weapons reach that, but not where others enter
        worldPosition.z = std::min(worldPosition.z, eng::sharedRandom().range(Near, Far));
        EnemyBase::Spawn(worldPosition, owner, spawnIndex);
        object().setAngles({0, eng::visualRandom().range(0, 360), 0});
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        states.Add<EnemyStateWait>(*this, CooldownPower());
        states.Add<EnemyStateAttackWall>(*this, EnemyStateAttack::Setup{.DespawnAfterAttack = true});
        states.Add<EnemyStateSelfDespawn>(*this);
        states.Add<EnemyStateDead>(*this);
    }

    void Attack() override // hatches
    {
        ShowDeed(EnemyDeed::BringsOthers);
        const EnemySettingSpawningOtherEnemiesEvent& hatching = EnemySetting().SpawningOtherEnemiesEvent;
        for (int i = 0; i < hatching.EnemyCount; ++i)
            Owner().SpawnEnemy(hatching.EnemyToSpawn, GetPosition());
    }

    void SelfDespawn() override // by design it doesn't count as killed
    {
        SetCollidersActive(false);
        Bars().Hide();
        DespawnDelayed(m_HatchAnimationTime);
    }

    void OnDead() override
    {
        ShowDeed(EnemyDeed::Breaks);
        EnemyBase::OnDead();
    }
};

} // namespace Corvane
