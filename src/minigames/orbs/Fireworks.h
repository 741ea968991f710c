#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/ParticleEffect.h"
#include "minigames/orbs/LanternSky.h"

namespace Corvane {

/// Lets what hangs in its sky fly off and burst.
class Fireworks final : public eng::Component {
    DESCRIBED(Fireworks, eng::Component)
    FIELD(eng::Handle<eng::ParticleEffect>, m_BurnParticles);
    FIELD(eng::Handle<eng::ParticleEffect>, m_ExplosionParticles);
    FIELD(eng::Vec3, m_LowestTarget) = eng::Vec3(-2.5f, 5.8f, -4); // rockets burst between the two
    FIELD(eng::Vec3, m_HighestTarget) = eng::Vec3(2.5f, 6.3f, -4);

public:
    eng::Tween Launch(size_t rocket);
    void Burst(size_t rocket); // where it has got to
    eng::Tween Drop(); // all come down to their places, the middle one first
};

} // namespace Corvane
