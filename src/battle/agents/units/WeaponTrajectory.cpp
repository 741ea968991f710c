/*
 * Works out where one aimed shot will fly and paints it as flat polygons: dots along up to two
 * straight legs, and a ring where it ends. ShowTrajectoryLine asks the colliders and stores legs,
 * glide and ring; paint works from these alone, so a moving enemy shifts the ring at the next
 * call, not by itself. The stored points keep the height of the shot; the lift over the bodies is
 * added while painting.
 */
#include "battle/agents/units/WeaponTrajectory.h"

#include "battle/agents/IEnemyTarget.h"
#include "engine/collision/Collider.h"
#include "engine/collision/Colliders.h"
#include "engine/render/Palette.h"

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

namespace {

constexpr float Longest = 50, AfterBounce = 10; // units
constexpr float ShotRadius = 0.4f;
constexpr float Lift = 6; // over the bodies on the field

} // namespace

void WeaponTrajectory::ShowTrajectoryLine(const Shot& shot)
{
    // Forgets the bounce of the last shot: with the usual offset a leg of length 0 gets no dots.
    m_Legs = {};
    m_Glide = {shot.Muzzle - shot.From, MuzzleGlide::Free};
    setEnabled(true);
    // A thrown shot passes over walls and enemies, so no collider is asked and the ring lies at
    // the end of its one leg.
    if (shot.ThrownTo > 0) {
        m_Legs[0] = {shot.From, shot.Direction, shot.ThrownTo};
        m_Glide.Length = shot.ThrownTo;
        m_HasRing = true;
        m_Ring = shot.From + shot.Direction * shot.ThrownTo;
        return;
    }
    eng::Colliders& colliders = eng::Colliders::current();
    eng::Hit wall, enemy;
    const bool meetsWall = colliders.ray({shot.From, shot.Direction}, Longest, shot.Walls, {&wall, 1}) > 0;
    m_Legs[0] = {shot.From, shot.Direction, meetsWall ? wall.distance : Longest};
    if (meetsWall && shot.Bounces > 0) {
        const Vec3 reflected = glm::reflect(shot.Direction, wall.normal);
        // The height is dropped so that the second leg stays level, then the rest is made a unit
        // vector again, as the length counts in units. A way of (0.6, 0, 0.8) against a normal of
        // (-1, 0, 0) goes on as (-0.6, 0, 0.8).
        m_Legs[1] = {wall.point, eng::normalise(Vec3(reflected.x, 0, reflected.z)), AfterBounce};
    }

    // Sweeps no further than the first leg, whose length must be known by now: an enemy behind the
    // wall, or met after the bounce, gets no ring.
    const bool meetsEnemy = colliders.sweepSphere(shot.From, ShotRadius, shot.Direction, m_Legs[0].Length,
                                shot.Enemies, {&enemy, 1})
        > 0;
    // The wall's collider is read just when the ray has met one.
    m_HasRing = meetsEnemy || (meetsWall && !eng::as<ICollideWithProjectile>(wall.collider->owner()));
    m_Ring = meetsEnemy ? enemy.collider->boundsCentre() : wall.point;
}

void WeaponTrajectory::paint(eng::PaintList& list, const eng::FlatView& view) const
{
    float flown = 0;
    for (const Leg& leg : m_Legs) {
        // A dot distance of 0 would never end the loop, hence the second condition. With offset
        // and distance 1, a leg of 10 units gets dots at 1 to 9. The glide counts from the muzzle
        // over both legs, the dots from the start of their own.
        for (float way = m_ForwardOffset; way < leg.Length && m_DotDistance > 0; way += m_DotDistance)
            PaintDot(list, view, leg.From + leg.Direction * way + m_Glide.At(flown + way),
                leg.Direction + m_Glide.Slope(flown + way));
        flown += leg.Length;
    }
    if (m_HasRing)
        PaintRing(list, view);
}

/// A cut stone that points along the way.
void WeaponTrajectory::PaintDot(eng::PaintList& list, const eng::FlatView& view, Vec3 place, Vec3 way) const
{
    // Without its part along the view, the way lies in the plane of the picture, and the stone
    // isn't foreshortened.
    const Vec3 ahead = eng::normalise(way - view.ahead * glm::dot(way, view.ahead)); // as it is seen
    const Vec3 aside = glm::cross(ahead, view.ahead);
    const Vec3 centre = view.lift(place, Lift);
    const auto paint = [&](float size, eng::Colour colour) {
        const uint32_t packed = eng::packColour(colour);
        const eng::PaintVertex corners[]
            = {{centre + ahead * size, {0, 0}, packed}, {centre + aside * (size * 0.65f), {0, 0}, packed},
                {centre - ahead * size, {0, 0}, packed}, {centre - aside * (size * 0.65f), {0, 0}, packed}};
        addPolygon(list, corners, {});
    };
    // The larger one in ink goes first; the coloured one covers its middle and leaves the outline.
    paint(m_DotSize + m_Ink * 1.5f, eng::paletteColour("ink").withAlpha(colour().a));
    paint(m_DotSize, colour());
}

/// Four arcs, with room between them.
void WeaponTrajectory::PaintRing(eng::PaintList& list, const eng::FlatView& view) const
{
    constexpr int Arcs = 4, Parts = 8;
    constexpr float Covered = 50; // degrees of each
    const Vec3 centre = view.lift(m_Ring, Lift);
    const auto at = [&](float degrees, float radius) {
        const float angle = eng::toRadians(degrees);
        return centre + (view.right * std::cos(angle) + view.up * std::sin(angle)) * radius;
    };
    const auto paint = [&](float width, float more, eng::Colour colour) {
        const uint32_t packed = eng::packColour(colour);
        for (int part = 0; part < Arcs * Parts; ++part) {
            // The arcs have their middles at 45, 135, 225 and 315 degrees. Without an outline the
            // first one runs from 20 to 70, the next from 110, which leaves gaps of 40.
            const float first = 45 + static_cast<float>(part / Parts) * 360 / Arcs - Covered / 2 - more;
            const float step = (Covered + more * 2) / Parts;
            const float from = first + static_cast<float>(part % Parts) * step;
            const eng::PaintVertex corners[] = {{at(from, m_RingRadius - width / 2), {0, 0}, packed},
                {at(from, m_RingRadius + width / 2), {0, 0}, packed},
                {at(from + step, m_RingRadius + width / 2), {0, 0}, packed},
                {at(from + step, m_RingRadius - width / 2), {0, 0}, packed}};
            addPolygon(list, corners, {});
        }
    };
    // The ink's width as an angle, so that the ends of the arcs are outlined as widely as their
    // sides: 0.06 / 1.2 is 0.05 radians, about 2.9 degrees.
    paint(m_RingWidth + m_Ink * 2, eng::toDegrees(m_Ink / m_RingRadius), eng::paletteColour("ink"));
    paint(m_RingWidth, 0, m_RingColour);
}

} // namespace Corvane
