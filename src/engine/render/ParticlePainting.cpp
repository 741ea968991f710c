#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Polygon.h"

#include <array>

namespace eng {

namespace {

constexpr float Lift = 5; // effects burst before the bodies that they belong to

/// The same for a particle in every frame.
float scatter(uint32_t seed, uint32_t index)
{
    uint32_t n = seed + index * 2654435761u;
    n = (n ^ n >> 15) * 2246822519u;
    return static_cast<float>((n ^ n >> 13) & 0xFFFF) / 65536;
}

constexpr size_t MostCorners = 32;

} // namespace

void ParticleEffect::paint(PaintList& list, const FlatView& view) const
{
    const float scale = glm::length(Vec3(object().worldMatrix()[0]));
    for (const Particle& particle : m_particles) {
        const float share = particle.age / particle.life;
        const float radius = particle.size * eng::mix(1.f, particle.kind->endSize, share) * scale;
        const float left = particle.kind->fade > 0 ? std::min((1 - share) / particle.kind->fade, 1.f) : 1;
        const Colour shown = particle.colour * colour();
        const Colour faded = shown.withAlpha(shown.a * left);
        const Vec3 centre = view.lift(object().toWorld(particle.position), Lift);
        switch (particle.kind->shape) {
        case ParticleShape::Shard:
        case ParticleShape::Star:
            paintShard(list, view, particle, centre, radius, faded);
            break;
        case ParticleShape::Ring:
            paintRing(list, view, particle, centre, radius, faded);
            break;
        case ParticleShape::Glow:
            paintGlow(list, view, centre, radius, faded);
            break;
        case ParticleShape::Streak:
            paintStreak(list, view, particle, centre, radius, faded);
            break;
        }
    }
}

void ParticleEffect::paintShard(PaintList& list, const FlatView& view, const Particle& particle, Vec3 centre,
    float radius, Colour colour) const
{
    const bool isStar = particle.kind->shape == ParticleShape::Star;
    const int points
        = isStar ? particle.kind->points * 2 : 3 + static_cast<int>(scatter(particle.seed, 0) * 2);
    const size_t count = std::clamp<size_t>(static_cast<size_t>(std::max(points, 3)), 3, MostCorners);
    std::array<Vec2, MostCorners> outline, grown;
    for (size_t i = 0; i < count; ++i) {
        const float chance = scatter(particle.seed, static_cast<uint32_t>(i) + 1);
        const float share = !isStar ? 0.7f + chance * 0.5f
            : i % 2                 ? particle.kind->dent
                                    : 0.88f + chance * 0.24f;
        const float angle = particle.angle + static_cast<float>(i) * 2 * Pi / static_cast<float>(count);
        outline[i] = Vec2(std::cos(angle), std::sin(angle)) * (radius * share);
    }
    const auto fill = [&](const std::array<Vec2, MostCorners>& corners, Colour paint) {
        std::array<PaintVertex, MostCorners + 2> fan; // from the centre round
        fan[0] = {centre, {0, 0}, packColour(paint)};
        for (size_t i = 0; i <= count; ++i) {
            const Vec2 corner = corners[i % count];
            fan[i + 1] = {centre + view.right * corner.x + view.up * corner.y, {0, 0}, fan[0].colour};
        }
        addPolygon(list, {fan.data(), count + 2}, {});
    };
    if (particle.kind->ink > 0) {
        const float scale = glm::length(Vec3(object().worldMatrix()[0]));
        grow({outline.data(), count}, particle.kind->ink * scale, grown);
        fill(grown, paletteColour("ink").withAlpha(colour.a));
    }
    fill(outline, colour);
}

void ParticleEffect::paintRing(PaintList& list, const FlatView& view, const Particle& particle, Vec3 centre,
    float radius, Colour colour) const
{
    constexpr int Parts = 32;
    const uint32_t paint = packColour(colour);
    const auto corner = [&](int part, float away) {
        const float angle = static_cast<float>(part) * 2 * Pi / Parts;
        return PaintVertex{
            centre + (view.right * std::cos(angle) + view.up * std::sin(angle)) * away, {0, 0}, paint};
    };
    const float inner = std::max(radius - particle.kind->ink * radius / std::max(particle.size, 0.001f), 0.f);
    for (int i = 0; i < Parts; ++i) {
        const PaintVertex corners[]
            = {corner(i, inner), corner(i, radius), corner(i + 1, radius), corner(i + 1, inner)};
        addPolygon(list, corners, {});
    }
}

void ParticleEffect::paintGlow(
    PaintList& list, const FlatView& view, Vec3 centre, float radius, Colour colour) const
{
    const auto corner = [&](float x, float y) {
        return PaintVertex{
            centre + (view.right * x + view.up * y) * radius, {x, y}, packColour(colour), PaintKind::Glow};
    };
    const PaintVertex corners[] = {corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)};
    addPolygon(list, corners, {});
}

void ParticleEffect::paintStreak(PaintList& list, const FlatView& view, const Particle& particle, Vec3 centre,
    float radius, Colour colour) const
{
    const Vec3 way = object().toWorld(particle.velocity) - object().position();
    const Vec3 aside = normalise(glm::cross(way, view.ahead)) * radius;
    const uint32_t paint = packColour(colour);
    const float seconds = std::min(particle.kind->tail, particle.age);
    const PaintVertex corners[] = {{centre - way * seconds, {0, 0}, packColour(colour.withAlpha(0))},
        {centre + aside, {0, 0}, paint}, {centre - aside, {0, 0}, paint}};
    addPolygon(list, corners, {});
}

} // namespace eng
