#pragma once

#include "engine/render/FlatVisual.h"
#include "engine/render/ParticleEmitter.h"

namespace eng {

/// Particles that fly about its object, in game time. What is done to an effect is done to all effects below
/// its object too. Switched off, it is stopped and empty.
class ParticleEffect final : public FlatVisual {
    DESCRIBED(ParticleEffect, FlatVisual)
    FIELD(float, m_duration, storedAs("duration")) = 1;
    FIELD(bool, m_loops, storedAs("loops")) = false;
    FIELD(bool, m_playsOnEnable, storedAs("playsOnEnable")) = true;
    FIELD(float, m_longest, storedAs("longest")) = 0; // above 0: they begin all along a line, at most so long
    FIELD(std::vector<ParticleEmitter>, m_emitters, storedAs("emitters"));

public:
    void makeRoom(); // so that playing allocates nothing
    void play();
    void stop(); // living particles finish their lives
    void clear(); // only removes living particles
    void stopAndClear();
    /// Seconds until the last particle that has started ends, or until no more start; 0 when all is over.
    float playsAtLeast() const;
    bool isPlaying() const { return playsAtLeast() > 0; }

    /// Of that line, which lies ahead of its object. Behind 5 units there are more particles, not fewer ones
    /// on each stretch.
    void setLength(float length) { m_length = std::min(length, m_longest); }

    float duration() const { return m_duration; } // how long particles start, in seconds
    bool loops() const { return m_loops; }
    void setEmitters(std::vector<ParticleEmitter> emitters); // stops it and clears it

    void advance(float seconds); // only this one
    static void advanceAll(float seconds); // the frame's step
    /// What weak devices show of each burst; single ones always come. 0..1
    static void setDensity(float density) { s_density = density; }

    void paint(PaintList& list, const FlatView& view) const override;

protected:
    void enabled() override;
    void disabled() override;

private:
    friend class ParticleBrush;
    struct Particle {
        const ParticleEmitter* kind;
        double born; // by m_clock
        Vec3 position, velocity; // where it began, and how it left
        float life, size, angle, spin;
        uint32_t seed;
        Colour colour;

        double death() const { return born + static_cast<double>(life); }
    };
    template <class Call> void forTree(const Call& call) const;
    void makeOwnRoom();
    void removeDead(); // to make room for others
    void begin();
    void emit(float from, float to);
    void add(const ParticleEmitter& kind);
    float chance(); // 0 to 1
    float pick(Vec2 range) { return eng::mix(range.x, range.y, chance()); }

    std::vector<Particle> m_particles; // has room for as many as can live at once; some may be dead
    double m_clock = 0,
           m_nextDeath = 0; // seconds; where particles are is only worked out when they are painted
    size_t m_runningPlace = 0; // in the list of running ones
    static float crowdOn(float length) { return std::max(length / 5, 1.f); }

    float m_time = 0, m_length = 0;
    bool m_isEmitting = false;
    uint32_t m_chance = 0;
    static inline float s_density = 1;
};

} // namespace eng
