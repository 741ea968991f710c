#pragma once

#include "battle/BattleIds.h"
#include "engine/base/Maths.h"
#include "engine/objects/Handle.h"

#include <vector>

namespace Corvane {

class Particle;

/// The effects of buffs on one enemy: each is seen once, until the last buff that wants it has ended.
class BuffParticles {
public:
    /// True when it is the first user, who shows it and hands it over with `Set`.
    bool Use(const ParticleSettingId& particle);
    void Set(Particle* shown);
    void Release(const ParticleSettingId& particle);
    void Stop(); // all, at once
    bool IsEmpty() const { return m_Entries.empty(); }
    void MoveTo(eng::Vec3 position);

private:
    struct Entry {
        ParticleSettingId Id;
        eng::Handle<Particle> Shown;
        int Users;
    };
    std::vector<Entry> m_Entries;
};

} // namespace Corvane
