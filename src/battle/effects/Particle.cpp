/*
 * Runs one pooled effect from Play to Stopped, scaling it in and out if durations are set.
 * InitOnNewInstance must come first, as it finds the effect and prepares the tween that the other
 * methods use. OnUpdate counts a round down, and its owner reads from IsStopped when the particle
 * can go back to the pool.
 */
#include "battle/effects/Particle.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

using eng::Vec3;

void Particle::InitOnNewInstance(const ParticleSettingId& particleId)
{
    m_ParticleId = particleId;
    m_ParticleEffect = get<eng::ParticleEffect>();
    if (!m_ParticleEffect)
        throw eng::Error(eng::ErrorKind::InvalidState, "no particle effect on " + eng::path(&object()));
    m_ParticleEffect->makeRoom();
    if (m_ScaleInDuration <= 0 && m_ScaleOutDuration <= 0)
        return;
    // One tween serves both directions; the 1 to 1 here is replaced by the values of each restart,
    // and the pause keeps it still until then.
    m_ScaleTween
        = eng::tween::scale(object(), 1, 1).onCompleted([this] { OnScaleAnimationCompleted(); }).reusable();
    m_ScaleTween.pause();
}

void Particle::Play(Vec3 position, const eng::Quat& rotation, float particleScale)
{
    m_State = State::Playing;
    m_TimeLeft = m_ParticleEffect->duration();
    object().setRotation(rotation);
    SetPosition(position);
    // Starts at 0 when it grows, so that it isn't seen at full size before the tween begins.
    object().setLocalScale(Vec3(m_ScaleInDuration > 0 ? 0 : particleScale));
    object().setActive(true);
    m_ParticleEffect->clear();
    m_ParticleEffect->play();
    if (m_ScaleInDuration > 0)
        m_ScaleTween.restart(Vec3(0), Vec3(particleScale), static_cast<double>(m_ScaleInDuration));
}

void Particle::OnUpdate(float time)
{
    // One that is Stopping is left to its tween, which ends it.
    if (m_State != State::Playing || m_ParticleEffect->loops())
        return;
    m_TimeLeft -= time;
    if (m_TimeLeft > 0)
        return;
    // With 0.4 s still to play the countdown runs on for 0.4 s and then asks again; at 0 the
    // particle stops.
    m_TimeLeft = m_ParticleEffect->playsAtLeast(); // after its own duration others may play on
    if (m_TimeLeft <= 0)
        Stop();
}

void Particle::Stop()
{
    m_ScaleTween.pause();
    m_ParticleEffect->stopAndClear();
    object().setActive(false);
    m_State = State::Stopped;
}

void Particle::StopAnimated()
{
    // A second call while it shrinks would start the shrinking anew.
    if (m_State != State::Playing)
        return;
    if (m_ScaleOutDuration <= 0) {
        Stop();
        return;
    }
    m_State = State::Stopping;
    m_ScaleTween.restartTo(Vec3(0), static_cast<double>(m_ScaleOutDuration));
}

void Particle::OnScaleAnimationCompleted()
{
    // The tween completes after growing too, when the state is still Playing and the effect must
    // go on.
    if (m_State == State::Stopping)
        Stop();
}

void Particle::SetPosition(Vec3 position)
{
    if (m_ForceGroundPosition)
        position.y = 0;
    object().setPosition(position);
}

} // namespace Corvane
