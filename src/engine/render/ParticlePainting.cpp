#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Polygon.h"

#include <array>

namespace eng {

namespace {

constexpr float Lift = 5; // effects burst before the bodies around them
constexpr size_t MostCorners = 32;

/// The same for a particle in every frame.
float scatter(uint32_t seed, uint32_t index)
{
    uint32_t n = seed + index * 2654435761u;
    n = (n ^ n >> 15) * 2246822519u;
    return static_cast<float>((n ^ n >> 13) & 0xFFFF) / 65536;
}

} // namespace

/// Paints the particles of one effect, turned to the viewer.
class ParticleBrush {
public:
    ParticleBrush(const ParticleEffect& effect, PaintList& list, const FlatView& view)
        : m_effect(effect)
        , m_list(list)
        , m_view(view)
        , m_place(effect.object().worldMatrix())
        , m_scale(glm::length(Vec3(m_place[0])))
    {
    }

    void paint(const ParticleEffect::Particle& particle)
    {
        const ParticleEmitter& kind = *particle.kind;
        m_age = static_cast<float>(m_effect.m_clock - particle.born);
        m_fall = Vec3(0, -kind.gravity * m_age, 0);
        const float share = m_age / particle.life;
        const float left = kind.fade > 0 ? std::min((1 - share) / kind.fade, 1.f) : 1;
        const Colour shown = particle.colour * m_effect.colour();
        m_colour = shown.withAlpha(shown.a * left);
        const float grown = kind.grow > 0 ? std::min(share / kind.grow, 1.f) : 1;
        m_radius = particle.size * eng::mix(1.f, kind.endSize, share) * grown * m_scale;
        const Vec3 position = particle.position + (particle.velocity + m_fall / 2.f) * m_age;
        m_centre = m_view.lift(Vec3(m_place * Vec4(position, 1)), Lift);
        switch (kind.shape) {
        case ParticleShape::Shard:
        case ParticleShape::Star:
            return paintShard(particle);
        case ParticleShape::Ring:
            return paintRing(kind.ink * m_radius / std::max(particle.size, 0.001f));
        case ParticleShape::Glow:
            return paintGlow();
        case ParticleShape::Streak:
            return paintStreak(particle);
        }
    }

private:
    Colour ink()
    {
        if (!m_ink)
            m_ink = paletteColour("ink");
        return *m_ink;
    }
    Vec3 at(Vec2 offset) const { return m_centre + m_view.right * offset.x + m_view.up * offset.y; }

    void paintShard(const ParticleEffect::Particle& particle)
    {
        const ParticleEmitter& kind = *particle.kind;
        const bool isStar = kind.shape == ParticleShape::Star;
        const int points = isStar ? kind.points * 2 : 3 + static_cast<int>(scatter(particle.seed, 0) * 2);
        const auto count = static_cast<size_t>(std::clamp(points, 3, static_cast<int>(MostCorners)));
        std::array<Vec2, MostCorners> outline, grown;
        for (size_t i = 0; i < count; ++i) {
            const float chance = scatter(particle.seed, static_cast<uint32_t>(i) + 1);
            const float share = !isStar ? 0.7f + chance * 0.5f : i % 2 ? kind.dent : 0.88f + chance * 0.24f;
            const float angle = particle.angle + particle.spin * m_age
                + static_cast<float>(i) * 2 * Pi / static_cast<float>(count);
            outline[i] = Vec2(std::cos(angle), std::sin(angle)) * (m_radius * share);
        }
        if (kind.ink > 0) {
            grow({outline.data(), count}, kind.ink * m_scale, grown);
            fill({grown.data(), count}, ink().withAlpha(m_colour.a));
        }
        fill({outline.data(), count}, m_colour);
    }

    void fill(std::span<const Vec2> outline, Colour colour)
    {
        const uint32_t paint = packColour(colour);
        std::array<PaintVertex, MostCorners + 2> fan; // from the centre round
        fan[0] = {m_centre, {0, 0}, paint};
        for (size_t i = 0; i <= outline.size(); ++i)
            fan[i + 1] = {at(outline[i % outline.size()]), {0, 0}, paint};
        m_effect.addPolygon(m_list, {fan.data(), outline.size() + 2}, {});
    }

    void paintRing(float width)
    {
        constexpr int Parts = 32;
        const uint32_t paint = packColour(m_colour);
        const auto corner = [&](int part, float radius) {
            const float angle = static_cast<float>(part) * 2 * Pi / Parts;
            return PaintVertex{at(Vec2(std::cos(angle), std::sin(angle)) * radius), {0, 0}, paint};
        };
        const float inner = std::max(m_radius - width, 0.f);
        for (int i = 0; i < Parts; ++i) {
            const PaintVertex corners[]
                = {corner(i, inner), corner(i, m_radius), corner(i + 1, m_radius), corner(i + 1, inner)};
            m_effect.addPolygon(m_list, corners, {});
        }
    }

    void paintGlow()
    {
        const uint32_t paint = packColour(m_colour);
        const auto corner
            = [&](Vec2 side) { return PaintVertex{at(side * m_radius), side, paint, PaintKind::Glow}; };
        const PaintVertex corners[] = {corner({-1, -1}), corner({1, -1}), corner({1, 1}), corner({-1, 1})};
        m_effect.addPolygon(m_list, corners, {});
    }

    void paintStreak(const ParticleEffect::Particle& particle)
    {
        const Vec3 way(m_place * Vec4(particle.velocity + m_fall, 0));
        const Vec3 aside = normalise(glm::cross(way, m_view.ahead)) * m_radius;
        const Vec3 tail = m_centre - way * std::min(particle.kind->tail, m_age);
        const uint32_t paint = packColour(m_colour);
        const PaintVertex corners[] = {{tail, {0, 0}, packColour(m_colour.withAlpha(0))},
            {m_centre + aside, {0, 0}, paint}, {m_centre - aside, {0, 0}, paint}};
        m_effect.addPolygon(m_list, corners, {});
    }

    const ParticleEffect& m_effect;
    PaintList& m_list;
    const FlatView& m_view;
    const Mat4& m_place;
    float m_scale;
    std::optional<Colour> m_ink; // looked up once: an effect has many splinters

    // Of the present particle.
    float m_age = 0; // seconds
    Vec3 m_fall{0}; // what its weight has added to its velocity
    Colour m_colour;
    float m_radius = 0;
    Vec3 m_centre{0};
};

void ParticleEffect::paint(PaintList& list, const FlatView& view) const
{
    if (m_particles.empty())
        return;
    ParticleBrush brush(*this, list, view);
    for (const Particle& particle : m_particles)
        if (m_clock < particle.death())
            brush.paint(particle);
}

} // namespace eng
