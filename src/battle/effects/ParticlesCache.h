#pragma once

#include "battle/effects/Particle.h"
#include "battle/pools/TemplateCache.h"

namespace Corvane {

class IContext;

class ParticlesCache final : public TemplateCache<ParticleSettingId, Particle> {
public:
    void InitializeCache(IContext& context);
    /// Once in a run; more calls for the same one do nothing.
    eng::Task<> AllocateParticle(ParticleSettingId particle);

private:
    void OnNewInstance(const ParticleSettingId& particle, Particle& newInstance) override
    {
        newInstance.InitOnNewInstance(particle);
    }

    bool m_IsSlowDevice = false;
};

} // namespace Corvane
