/*
 * Fills a pool with particle effects before they are needed, plays them and takes them back. The
 * Allocate methods collect the ids that attacks, enemies and units can show and load their
 * templates. Spawn takes a copy from the pool and lists it in m_ActivatedParticles, from where
 * OnUpdate returns it once it has stopped, or Clear at once. The damage numbers are updated and
 * cleared along with the particles.
 */
#include "battle/effects/ParticleManager.h"

#include "abilities/buffs/BuffSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/effects/ParticleSetting.h"
#include "battle/pools/PreloadedAttacks.h"
#include "cards/BaseUnitSetting.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<ParticleManager> Registered;

// Adds ids as they come, empty or repeated; AllocateParticle later passes over invalid ones and
// those that have a template.
void AddAttack(const AttackActionSettingId& attack, std::vector<ParticleSettingId>& particles)
{
    for (const ProjectileAttackActionSetting* setting : GetPreloadedAttacks(attack)) {
        particles.insert(particles.end(),
            {setting->HitEnemy, setting->HitEnvironment, setting->EndOfLife, setting->MuzzleFlashParticle});
        // The id is checked first because EffectId is read through it.
        for (const BuffSetup& buff : setting->m_Buffs)
            if (buff.BuffId.IsValid())
                particles.push_back(buff.BuffId->EffectId);
    }
}

} // namespace

// --- the pool

void ParticlesCache::InitializeCache(IContext& context)
{
    // Kept because every later AllocateParticle chooses its template by it.
    m_IsSlowDevice = IsSlowDevice(context);
    Initialize("ParticlesCache");
}

eng::Task<> ParticlesCache::AllocateParticle(ParticleSettingId particle)
{
    if (!particle.IsValid() || HasTemplate(particle))
        return eng::finished();
    const ParticleSetting& setting = *particle;
    // A slow device still gets the normal template when the setting has no low one.
    const bool useLow = m_IsSlowDevice && !setting.LowTemplate.isEmpty();
    return FillUp(particle, useLow ? setting.LowTemplate : setting.Template, setting.CacheAllocationCount);
}

// --- the manager

void ParticleManager::Initialize(IContext& context)
{
    m_ParticlesCache.InitializeCache(context);
    m_DamageNumbers.Initialize(context);
}

Particle* ParticleManager::Spawn(
    const ParticleSettingId& id, eng::Vec3 position, const eng::Quat& rotation, float particleScale)
{
    if (id.IsEmpty())
        return nullptr;
    Particle* particle = m_ParticlesCache.Get(id);
    if (!particle)
        return nullptr;
    // A copy from the pool may still be Stopped from its last round; Play resets that, or the next
    // OnUpdate would return it straight away.
    particle->Play(position, rotation, particleScale);
    m_ActivatedParticles.push_back(particle);
    return particle;
}

void ParticleManager::OnUpdate(float time)
{
    m_DamageNumbers.OnUpdate(time);
    std::erase_if(m_ActivatedParticles, [&](const eng::Handle<Particle>& handle) {
        Particle* particle = handle.get();
        // The handle no longer leads to a particle, so the entry goes and nothing returns to the
        // pool.
        if (!particle)
            return true;
        particle->OnUpdate(time);
        // Stop doesn't touch the pool itself: whether time ran out, the shrinking ended or a
        // caller stopped it, the particle is returned here.
        if (!particle->IsStopped())
            return false;
        // From here on the pool may hand this copy to another Spawn, so a pointer kept from the
        // earlier one can then mean a different effect.
        m_ParticlesCache.Return(particle->ParticleId(), particle);
        return true;
    });
}

void ParticleManager::Clear(ClearCache cache)
{
    m_DamageNumbers.Clear();
    // The member is empty before the loop starts, and has lost its reserved room, which is why it
    // is reserved again below.
    for (const eng::Handle<Particle>& handle : std::exchange(m_ActivatedParticles, {})) {
        if (Particle* particle = handle.get()) {
            // Stop and not StopAnimated, since the copy goes back in the next step and has no time
            // to shrink.
            particle->Stop();
            m_ParticlesCache.Return(particle->ParticleId(), particle);
        }
    }
    m_ActivatedParticles.reserve(64);
    // Comes after the returns, so that the copies that were playing are in the pool when it is
    // emptied. With No they stay ready for the next Spawn.
    if (cache == ClearCache::Yes)
        m_ParticlesCache.Clear();
}

// --- loading

eng::Task<> ParticleManager::Allocate(std::vector<ParticleSettingId> particles)
{
    std::vector<eng::Task<>> loads;
    for (const ParticleSettingId& particle : particles)
        loads.push_back(m_ParticlesCache.AllocateParticle(particle));
    // One task for the whole list, which ends when the loads have ended.
    return eng::all(std::move(loads));
}

eng::Task<> ParticleManager::AllocateAttack(AttackActionSettingId attack)
{
    std::vector<ParticleSettingId> particles;
    AddAttack(attack, particles);
    return Allocate(std::move(particles));
}

eng::Task<> ParticleManager::AllocateEnemies(std::vector<EnemySettingId> enemies)
{
    std::vector<ParticleSettingId> particles;
    // Each id must have settings, as they are read without a check. All enemies share one list, so
    // an effect that two of them use is in it twice.
    for (const EnemySettingId& enemy : enemies) {
        const BaseEnemySetting& setting = *enemy;
        for (const AttackActionSettingId& attack : setting.GetAttacks())
            AddAttack(attack, particles);
        particles.insert(particles.end(), {setting.ParticleSpawnedId, setting.ParticleDeadId});
        for (const DeedEffect& effect : setting.DeedEffects)
            particles.push_back(effect.ParticleId);
        for (const DeathEffectSetup& effect : setting.DeathEffectsByElement)
            particles.push_back(effect.ParticleId);
    }
    return Allocate(std::move(particles));
}

eng::Task<> ParticleManager::AllocateUnit(UnitSettingId unit)
{
    const BaseUnitSetting& setting = *unit;
    // The list starts with the particle for a changed bonus, and the effects of both attacks
    // follow.
    std::vector<ParticleSettingId> particles{setting.BonusChangedParticle};
    AddAttack(setting.AttackActionId, particles);
    AddAttack(setting.SecondaryAttackId, particles);
    return Allocate(std::move(particles));
}

} // namespace Corvane
