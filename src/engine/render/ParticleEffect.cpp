#include "engine/render/ParticleEffect.h"

namespace eng {

namespace {

constexpr float BeforeStart = -1; // of a round: what starts at 0 is still to come
std::vector<ParticleEffect*> s_running;

} // namespace

template <class Call> void ParticleEffect::forTree(const Call& call) const
{
    const auto visit = [&call](const Object& object, const auto& again) -> void {
        if (!object.isActive())
            return;
        if (auto* effect = object.get<ParticleEffect>())
            call(*effect);
        for (const Object* child : object.children())
            again(*child, again);
    };
    visit(object(), visit);
}

void ParticleEffect::makeRoom()
{
    std::vector<ParticleEffect*> effects;
    object().below(effects, Inactive::Include);
    for (ParticleEffect* effect : effects)
        effect->makeOwnRoom();
}

void ParticleEffect::play()
{
    forTree([](ParticleEffect& effect) { effect.begin(); });
}

void ParticleEffect::stop()
{
    forTree([](ParticleEffect& effect) { effect.m_isEmitting = false; });
}

void ParticleEffect::clear()
{
    forTree([](ParticleEffect& effect) { effect.m_particles.clear(); });
}

void ParticleEffect::stopAndClear()
{
    stop();
    clear();
}

float ParticleEffect::playsAtLeast() const
{
    double longest = 0;
    forTree([&](const ParticleEffect& effect) {
        if (effect.m_isEmitting)
            longest = std::max(longest, static_cast<double>(effect.m_duration - effect.m_time));
        for (const Particle& particle : effect.m_particles)
            longest = std::max(longest, particle.death() - effect.m_clock);
    });
    return static_cast<float>(longest);
}

void ParticleEffect::setEmitters(std::vector<ParticleEmitter> emitters)
{
    m_isEmitting = false;
    m_particles.clear(); // they point to their emitters
    m_emitters = std::move(emitters);
}

void ParticleEffect::enabled()
{
    FlatVisual::enabled();
    m_runningPlace = s_running.size();
    s_running.push_back(this);
    if (m_playsOnEnable)
        begin();
}

void ParticleEffect::disabled()
{
    s_running[m_runningPlace] = s_running.back();
    s_running[m_runningPlace]->m_runningPlace = m_runningPlace;
    s_running.pop_back();
    m_isEmitting = false;
    m_particles.clear();
    FlatVisual::disabled();
}

void ParticleEffect::makeOwnRoom()
{
    size_t most = 0;
    for (const ParticleEmitter& kind : m_emitters) {
        const float rounds = m_loops ? std::ceil(kind.life.y / std::max(m_duration, 0.01f)) + 1 : 1;
        most += static_cast<size_t>(
            static_cast<float>(kind.burst) * rounds + kind.rate * crowdOn(m_longest) * kind.life.y + 1);
    }
    m_particles.reserve(most);
}

void ParticleEffect::begin()
{
    if (m_isEmitting || !isRunning())
        return;
    if (m_chance == 0)
        m_chance = static_cast<uint32_t>(id()) * 2654435761u | 1;
    makeOwnRoom();
    m_time = 0;
    m_isEmitting = true;
    emit(BeforeStart, 0);
}

float ParticleEffect::chance()
{
    m_chance ^= m_chance << 13;
    m_chance ^= m_chance >> 17;
    m_chance ^= m_chance << 5;
    return static_cast<float>(m_chance >> 8) / static_cast<float>(1 << 24);
}

/// What starts after `from` and up to `to`, in seconds since the round began.
void ParticleEffect::emit(float from, float to)
{
    for (const ParticleEmitter& kind : m_emitters) {
        int count = from < kind.delay && kind.delay <= to ? kind.burst : 0;
        if (kind.rate > 0) {
            const float rate = kind.rate * crowdOn(m_length);
            const auto begunAt
                = [&](float time) { return std::floor(std::max(time - kind.delay, 0.f) * rate); };
            count += static_cast<int>(begunAt(to) - begunAt(from));
        }
        if (count == 0) // as in most frames
            continue;
        if (m_clock >= m_nextDeath)
            removeDead();
        count = static_cast<int>(std::ceil(static_cast<float>(count) * s_density));
        while (count-- > 0 && m_particles.size() < m_particles.capacity())
            add(kind);
    }
}

void ParticleEffect::add(const ParticleEmitter& kind)
{
    const float turn = chance() * 2 * Pi, height = eng::mix(std::cos(toRadians(kind.spread)), 1.f, chance());
    const float aside = std::sqrt(std::max(0.f, 1 - height * height));
    const Vec3 direction(std::sin(turn) * aside, height, std::cos(turn) * aside);
    Particle particle{};
    particle.kind = &kind;
    particle.born = m_clock;
    particle.position = direction * (kind.area * std::cbrt(chance()));
    if (m_longest > 0)
        particle.position.z += chance() * m_length;
    particle.velocity = direction * pick(kind.speed);
    particle.life = std::max(pick(kind.life), 0.01f);
    particle.size = pick(kind.size);
    particle.angle = chance() * 2 * Pi;
    particle.spin = toRadians(kind.spin) * (chance() * 2 - 1);
    particle.seed = m_chance;
    if (!kind.colours.empty())
        particle.colour = kind.colours[m_chance % kind.colours.size()];
    m_nextDeath = std::min(m_nextDeath, particle.death());
    m_particles.push_back(particle);
}

void ParticleEffect::removeDead()
{
    m_nextDeath = std::numeric_limits<double>::infinity();
    std::erase_if(m_particles, [this](const Particle& particle) {
        if (particle.death() <= m_clock)
            return true;
        m_nextDeath = std::min(m_nextDeath, particle.death());
        return false;
    });
}

void ParticleEffect::advance(float seconds)
{
    m_clock += static_cast<double>(seconds);
    if (!m_isEmitting)
        return;
    const float before = m_time;
    m_time += seconds;
    emit(before, std::min(m_time, m_duration));
    if (m_time < m_duration)
        return;
    if (!m_loops || m_duration <= 0) {
        m_isEmitting = false;
        return;
    }
    m_time = std::fmod(m_time, m_duration);
    emit(BeforeStart, m_time);
}

void ParticleEffect::advanceAll(float seconds)
{
    for (ParticleEffect* effect : s_running)
        effect->advance(seconds);
}

} // namespace eng
