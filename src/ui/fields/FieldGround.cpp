/*
 * Builds the land as one mesh when the component is created: paths are smoothed first, then the
 * corners of a grid are shifted and given their heights, and each cell becomes two facets of one
 * colour each. HeightAt and DistanceToPaths answer from the same hills and paths, so that other
 * components can stand things on the ground. Until Smooth has run, a path answers 100 to every
 * question of distance and so has no effect on height.
 */
#include "ui/fields/FieldGround.h"

#include "engine/base/Spline.h"

namespace Corvane {

namespace {

/// -0.5 to 0.5, the same for the same corner on every run.
float Scatter(int column, int row, int kind)
{
    // Keeps the fraction of a large product. The kind separates the series: 1 and 2 shift a
    // corner, 3 and 4 tint the two facets of a cell.
    const double s = std::sin(column * 127.1 + row * 311.7 + kind * 74.7) * 43758.5453;
    return static_cast<float>(s - std::floor(s) - 0.5);
}

} // namespace

void GroundPath::Smooth()
{
    // Counts from one, so that i - 1 can't wrap below zero, and repeats the end points: for i = 1
    // of three points the spline gets points 0, 0, 1 and 2.
    const auto at = [this](size_t i) { return Points[std::clamp<size_t>(i, 1, Points.size()) - 1]; };
    m_Way.clear();
    for (size_t i = 1; i < Points.size(); ++i)
        for (float t = 0; t < 1; t += 0.125f)
            m_Way.push_back(eng::splineBetween(at(i - 1), at(i), at(i + 1), at(i + 2), t));
}

float GroundPath::DistanceTo(eng::Vec2 place) const
{
    float shortest = 100;
    for (size_t i = 1; i < m_Way.size(); ++i) {
        const eng::Vec2 way = m_Way[i] - m_Way[i - 1];
        // The nearest spot on this piece, held between its ends. From (0, 0) to (4, 0), the place
        // (1, 3) gives 4 / 16 = 0.25, hence the spot (1, 0) and a distance of 3.
        const float share = std::clamp(glm::dot(place - m_Way[i - 1], way) / glm::dot(way, way), 0.f, 1.f);
        shortest = std::min(shortest, glm::distance(place, m_Way[i - 1] + way * share));
    }
    return shortest;
}

float FieldGround::HeightAt(eng::Vec2 place) const
{
    float height = std::max(0.f, std::abs(place.x) - m_SidesFrom) * m_SideSlope;
    // Hills that overlap add up. With the default values, 14 units from the centre is halfway down
    // and gives 1.6.
    for (const GroundHill& hill : m_Hills)
        height += hill.Height * (1 - glm::smoothstep(hill.Top, hill.Foot, glm::distance(place, hill.Centre)));
    for (const GroundPath& path : m_Paths)
        if (path.Depth > 0 && path.DistanceTo(place) < path.Width)
            height -= path.Depth;
    return height;
}

float FieldGround::DistanceToPaths(eng::Vec2 place) const
{
    float shortest = 100;
    for (const GroundPath& path : m_Paths)
        shortest = std::min(shortest, path.DistanceTo(place) - path.Width);
    // Negative on a path: 1 unit from the middle of one with width 2.4 gives -1.4.
    return shortest;
}

eng::Colour FieldGround::ColourAt(eng::Vec2 place, float chance) const
{
    const float waves = 0.5f
        + 0.5f * std::sin(place.x * 0.35f + place.y * 0.21f) * std::cos(place.y * 0.17f - place.x * 0.1f);
    eng::Colour colour = eng::mix(m_Light, m_Dark, glm::smoothstep(0.2f, 0.8f, waves));
    for (const GroundPatch& patch : m_Patches)
        if (place.x > patch.Area.x && place.x < patch.Area.z && place.y > patch.Area.y
            && place.y < patch.Area.w)
            colour = eng::mix(colour, patch.Colour, patch.Share);
    // One ramp up minus one ramp down leaves a band. While both ranges are equal, as by default,
    // they cancel out and the far colour doesn't show.
    const float far = glm::smoothstep(m_FarRange.x, m_FarRange.y, place.y)
        - glm::smoothstep(m_FarEnd.x, m_FarEnd.y, place.y);
    colour = eng::mix(colour, m_FarColour, m_FarColour.a * far);
    for (const GroundPath& path : m_Paths)
        colour = eng::mix(colour, path.Colour,
            1 - glm::smoothstep(path.Width, path.Width + 0.7f, path.DistanceTo(place) + chance * 0.9f));
    return (colour * (1 + chance * 0.07f)).withAlpha(1);
}

void FieldGround::created()
{
    for (GroundPath& path : m_Paths)
        path.Smooth();
    // Whole facets only: the default depth of 81 gives 36 rows of 2.2, which end at 79.2.
    const int columns = static_cast<int>((m_Area.z - m_Area.x) / m_Step);
    const int rows = static_cast<int>((m_Area.w - m_Area.y) / m_Step);
    // Neighbouring cells work out their shared corners anew and get the same result, so no cracks
    // open. A shift is at most 0.35 of a step each way, which keeps neighbours in order.
    const auto corner = [&](int column, int row) {
        const int same = row % rows; // the far edge fits the near one of a land behind it
        const eng::Vec2 shift(Scatter(column, same, 1), Scatter(column, same, 2));
        const eng::Vec2 place
            = eng::Vec2(m_Area.x, m_Area.y) + (eng::Vec2(column, row) + shift * 0.7f) * m_Step;
        return eng::Vec3(place.x, HeightAt(place), place.y);
    };
    auto mesh = std::make_shared<eng::Mesh>();
    const auto facet = [&](eng::Vec3 a, eng::Vec3 b, eng::Vec3 c, float chance) {
        const eng::Vec3 centre = (a + b + c) / 3.f;
        mesh->add(a, b, c, ColourAt({centre.x, centre.z}, chance));
    };
    for (int column = 0; column < columns; ++column)
        for (int row = 0; row < rows; ++row) {
            const eng::Vec3 a = corner(column, row), b = corner(column + 1, row),
                            c = corner(column + 1, row + 1), d = corner(column, row + 1);
            const float first = Scatter(column, row, 3), second = Scatter(column, row, 4);
            // The diagonal alternates like a chessboard. All four facets list their corners in the
            // same turning direction, so they face the same way.
            if ((column + row) % 2) {
                facet(a, c, b, first);
                facet(a, d, c, second);
            } else {
                facet(a, d, b, first);
                facet(b, d, c, second);
            }
        }
    auto& renderer = object().getOrAdd<eng::MeshRenderer>();
    renderer.setMesh(std::move(mesh));
    renderer.setOutline(0);
}

} // namespace Corvane
