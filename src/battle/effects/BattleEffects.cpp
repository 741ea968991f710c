/*
 * Hands particles, flying numbers and words, and sounds to services that it looks up once, on
 * construction. Spawning, showing and playing check their service first, so without it they do
 * nothing and return null or an empty id where a result is due.
 */
#include "battle/effects/BattleEffects.h"

#include "battle/effects/ParticleManager.h"
#include "framework/IContext.h"

namespace Corvane {

BattleEffects::BattleEffects(IContext& context)
    : m_ParticleManager(context.Services().Get<ParticleManager>())
    , m_SoundService(context.Services().Get<ISoundService>())
    , m_FeelAction(context.Services().Get<IFeelAction>())
{
}

Particle* BattleEffects::Spawn(
    const ParticleSettingId& particle, eng::Vec3 position, const eng::Quat& rotation, float scale) const
{
    return m_ParticleManager ? m_ParticleManager->Spawn(particle, position, rotation, scale) : nullptr;
}

void BattleEffects::ShowDamage(
    int spawnIndex, eng::Vec3 position, int64_t damage, bool isCritical, const FlyOverSettingId& kind) const
{
    // A hit that took nothing shows no number, just as an empty word is not shown below.
    if (m_ParticleManager && damage != 0)
        m_ParticleManager->Numbers().Add(spawnIndex, position, damage, isCritical, kind);
}

void BattleEffects::ShowWord(
    int spawnIndex, eng::Vec3 position, const FlyOverSettingId& kind, const std::string& word) const
{
    if (m_ParticleManager && !word.empty())
        m_ParticleManager->Numbers().AddWord(spawnIndex, position, kind, word);
}

SoundId BattleEffects::Play(const AudioActionSettingsId& sound, eng::Vec3 position) const
{
    constexpr float FieldEdge = 9, Most = 0.7f; // units from its middle; the other ear never goes deaf
    if (!m_SoundService || !sound.IsValid())
        return {};
    // The sideways position becomes the stereo balance: x = 4.5 gives 0.35, and x = -20 is held at
    // -0.7.
    return m_SoundService->Play(sound, SoundOf::Game, std::clamp(position.x / FieldEdge, -1.f, 1.f) * Most);
}

} // namespace Corvane
