#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/SupportEnemy.h"
#include "battle/agents/projectiles/LaserProjectile.h"
#include "battle/field/FieldDescription.h"
#include "engine/data/Random.h"

namespace Corvane {

/// Brings small ones with it, again and again, and burns the wall with a beam that ends with its life.
class SpawnerEnemy final : public SupportEnemy {
    DESCRIBED(SpawnerEnemy, SupportEnemy)

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        SupportEnemy::OnNewInstance(enemyId, context);
        m_SupportCooldown = EnemySetting().SpawningOtherEnemiesEvent.SpawnCooldown;
    }

    void Support() override
    {
        const EnemySettingSpawningOtherEnemiesEvent& brood = EnemySetting().SpawningOtherEnemiesEvent;
        for (int i = 0; i < brood.EnemyCount; ++i) {
            const eng::Vec2 place = eng::sharedRandom().inUnitCircle() * brood.SpawnRadius;
            Owner().SpawnEnemy(brood.EnemyToSpawn,
                Field().ClampMove(GetPosition(), GetPosition() + eng::Vec3(place.x, 0, place.y)),
                AgentService::Death::IsSilent); // by design they bring no coins: there is no end of them
        }
        ShowDeed(EnemyDeed::BringsOthers);
    }

    void Attack() override { m_Projectile = eng::as<LaserProjectile>(Shoot(WayToWall())); }

    void OnDead() override
    {
        if (m_Projectile)
            m_Projectile->EndAttack();
        m_Projectile = nullptr;
        SupportEnemy::OnDead();
    }

    eng::Handle<LaserProjectile> m_Projectile; // none once it is over
};

} // namespace Corvane
