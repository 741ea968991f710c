/*
 * Counts the users of each particle id in a list with one entry for each id. Use asks the caller,
 * by returning true, to spawn the effect and hand it to Set; Release drops one user and ends the
 * effect with the last.
 */
#include "battle/agents/enemies/BuffParticles.h"

#include "battle/effects/Particle.h"
#include "engine/base/Log.h"

namespace Corvane {

bool BuffParticles::Use(const ParticleSettingId& particle)
{
    const auto entry = std::ranges::find(m_Entries, particle, &Entry::Id);
    if (entry != m_Entries.end()) {
        ++entry->Users;
        return false;
    }
    m_Entries.push_back({particle, {}, 1});
    return true;
}

void BuffParticles::Set(Particle* shown)
{
    // Fills the entry that Use has just appended, so it must directly follow a Use that returned
    // true.
    m_Entries.back().Shown = shown;
}

void BuffParticles::Release(const ParticleSettingId& particle)
{
    const auto entry = std::ranges::find(m_Entries, particle, &Entry::Id);
    if (entry == m_Entries.end()) {
        eng::logWarning("An effect of a buff ends that never began: " + particle.ToString());
        return;
    }
    if (--entry->Users > 0)
        return;
    if (entry->Shown)
        entry->Shown->StopAnimated();
    m_Entries.erase(entry);
}

void BuffParticles::Stop()
{
    for (const Entry& entry : m_Entries)
        if (entry.Shown)
            entry.Shown->Stop();
    m_Entries.clear();
}

void BuffParticles::MoveTo(eng::Vec3 position)
{
    for (const Entry& entry : m_Entries)
        if (entry.Shown)
            entry.Shown->SetPosition(position);
}

} // namespace Corvane
