#pragma once

#include "battle/BattleIds.h"
#include "battle/agents/projectiles/ProjectilesCache.h"
#include "cards/CardIds.h"
#include "core/Lifecycle.h"

namespace Corvane {

class AttackActionService;

/// The projectiles in flight.
class ProjectileManager final : public IInitializeWithContext {
public:
    ProjectileManager() { m_Projectiles.reserve(64); }
    void Initialize(IContext& context) override;
    void DeInitialize() override { Clear(ClearCache::Yes); }

    /// Takes the attack over. None when its projectiles were never allocated: then nothing is shot.
    ProjectileBase* Spawn(AttackActionInfo& attack, const ProjectileSetup& setup);
    void OnUpdate(float time); // one that is spawned meanwhile moves in the next frame
    /// One that fails is reported and leaves.
    void Update(ProjectileBase& projectile, float time);

    enum class ClearCache { No, Yes };
    void Clear(ClearCache cache);

    eng::Task<> AllocateEnemies(std::vector<EnemySettingId> enemies);
    eng::Task<> AllocateUnit(UnitSettingId unit);
    eng::Task<> AllocateProjectile(AttackActionSettingId attack)
    {
        return m_ProjectilesCache.AllocateProjectile(attack);
    }

    int Count() const { return static_cast<int>(m_Projectiles.size()); }
    const ProjectileBase* GetNewest() const
    {
        return m_Projectiles.empty() ? nullptr : m_Projectiles.back().get();
    }
    ProjectilesCache& Cache() { return m_ProjectilesCache; }

private:
    void Despawn(ProjectileBase& projectile);

    ProjectilesCache m_ProjectilesCache;
    std::vector<eng::Handle<ProjectileBase>> m_Projectiles; // in the order of their start
    AttackActionService* m_AttackActionService = nullptr;
};

} // namespace Corvane
