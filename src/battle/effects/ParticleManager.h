#pragma once

#include "battle/effects/DamageNumbers.h"
#include "battle/effects/ParticlesCache.h"
#include "cards/CardIds.h"
#include "core/Lifecycle.h"

#include <unordered_set>

namespace Corvane {

/// Plays the effects of a battle. They are loaded while the run is prepared, and come back when they have
/// finished.
class ParticleManager final : public IInitializeWithContext {
public:
    ParticleManager() { m_ActivatedParticles.reserve(64); }
    void Initialize(IContext& context) override;
    void DeInitialize() override { Clear(ClearCache::Yes); }

    /// None for an id without settings, or one that was never allocated.
    Particle* Spawn(const ParticleSettingId& particle, eng::Vec3 position, const eng::Quat& rotation,
        float particleScale);
    void OnUpdate(float time); // in every frame of the battle

    enum class ClearCache { No, Yes };
    void Clear(ClearCache cache);

    // --- everything that they will show
    eng::Task<> AllocateAttack(AttackActionSettingId attack); // with those that it can set off
    eng::Task<> AllocateEnemies(std::vector<EnemySettingId> enemies);
    eng::Task<> AllocateUnit(UnitSettingId unit);
    eng::Task<> Allocate(std::vector<ParticleSettingId> particles);

    ParticlesCache& Cache() { return m_ParticlesCache; }
    DamageNumbers& Numbers() { return m_DamageNumbers; }

private:
    ParticlesCache m_ParticlesCache;
    DamageNumbers m_DamageNumbers;
    std::vector<eng::Handle<Particle>> m_ActivatedParticles; // in the order in which they began
};

} // namespace Corvane
