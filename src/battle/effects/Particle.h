#pragma once

#include "battle/BattleIds.h"
#include "engine/motion/Tween.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {

/// One pooled effect on the field. A looping one plays until it is stopped.
class Particle final : public eng::Component {
    DESCRIBED(Particle, eng::Component)
    FIELD(bool, m_ForceGroundPosition) = false; // it lies on the ground, wherever it is shown
    FIELD(float, m_ScaleInDuration) = 0; // seconds; 0: it is there at once
    FIELD(float, m_ScaleOutDuration) = 0;

public:
    void InitOnNewInstance(const ParticleSettingId& particleId);
    void Play(eng::Vec3 position, const eng::Quat& rotation, float particleScale);
    void Stop();
    void StopAnimated(); // shrinks first, if it can
    void SetPosition(eng::Vec3 position);
    bool IsStopped() const { return m_State == State::Stopped; }
    const ParticleSettingId& ParticleId() const { return m_ParticleId; }

    void OnUpdate(float time); // stops it when its time is over

private:
    enum class State { Standby, Playing, Stopping, Stopped };
    void OnScaleAnimationCompleted();
    void destroyed() override { m_ScaleTween = {}; }

    ParticleSettingId m_ParticleId;
    eng::ParticleEffect* m_ParticleEffect = nullptr; // beside it on the object
    eng::ReusableTween m_ScaleTween; // none when it neither grows nor shrinks
    float m_TimeLeft = 0; // seconds, of effects that don't loop
    State m_State = State::Standby;
};

} // namespace Corvane
