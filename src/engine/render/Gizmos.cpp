/*
 * Collects lines, faces and spheres during a frame and paints them as polygons turned or lifted
 * towards the viewer. The lists are emptied by beginFrame, which `current` and the counting
 * methods call, but the drawing methods don't: get the object through `current` in each frame
 * before drawing. Matrix and pen are applied when a shape is added, so later changes to them leave
 * it as it is.
 */
#include "engine/render/Gizmos.h"

#include "engine/objects/Scene.h"
#include "engine/tasks/Time.h"

#include <array>

namespace eng {

namespace {

constexpr float LineWidth = 0.06f; // world units
constexpr int Steps = 32; // of a circle
Handle<Gizmos> s_current;

Vec2 onCircle(int step)
{
    const float turn = 2 * Pi * static_cast<float>(step) / Steps;
    return {std::cos(turn), std::sin(turn)};
}

} // namespace

Gizmos& Gizmos::current()
{
    if (!s_current) {
        Object& object = create("Gizmos");
        keep(object);
        s_current = &object.add<Gizmos>();
    }
    s_current->beginFrame();
    return *s_current;
}

void Gizmos::beginFrame()
{
    // The exchange stores this frame's number and yields the former one, so only the first call in
    // a frame clears. Pen and matrix are not reset and carry over to the next frame.
    if (std::exchange(m_frame, Time::current().frame()) == Time::current().frame())
        return;
    m_lines.clear();
    m_faces.clear();
    m_spheres.clear();
}

void Gizmos::line(Vec3 from, Vec3 to)
{
    m_lines.push_back({placed(from), placed(to), pen});
}

void Gizmos::face(std::span<const Vec3> corners)
{
    Face& face = m_faces.emplace_back(Face{{}, pen});
    for (const Vec3 corner : corners)
        face.corners.push_back(placed(corner));
}

void Gizmos::cube(Vec3 centre, Vec3 size)
{
    // Two faces for each axis, at -0.5 and 0.5. The other two coordinates run through (-,-),
    // (+,-), (+,+), (-,+), so that the corners go round the edge without crossing.
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-0.5f, 0.5f}) {
            std::array<Vec3, 4> corners;
            for (size_t i = 0; i < 4; ++i) {
                Vec3 corner;
                corner[axis] = side;
                corner[(axis + 1) % 3] = i == 1 || i == 2 ? 0.5f : -0.5f;
                corner[(axis + 2) % 3] = i > 1 ? 0.5f : -0.5f;
                corners[i] = centre + corner * size;
            }
            face(corners);
        }
}

void Gizmos::sphere(Vec3 centre, float radius)
{
    // Only the centre goes through the matrix; the radius stays in world units even if the matrix
    // scales.
    m_spheres.push_back({placed(centre), radius, pen});
}

void Gizmos::wireSphere(Vec3 centre, float radius)
{
    // Three circles, one in each plane of two axes, make 96 lines. The last step joins 31 to 32,
    // which is a full turn and so the start again.
    for (int axis = 0; axis < 3; ++axis)
        for (int step = 0; step < Steps; ++step) {
            const auto at = [&](int i) {
                Vec3 point(0);
                point[axis] = onCircle(i).x;
                point[(axis + 1) % 3] = onCircle(i).y;
                return centre + point * radius;
            };
            line(at(step), at(step + 1));
        }
}

const std::vector<Gizmos::Line>& Gizmos::lines()
{
    beginFrame();
    return m_lines;
}

size_t Gizmos::faceCount()
{
    beginFrame();
    return m_faces.size() + m_spheres.size();
}

void Gizmos::paint(PaintList& list, const FlatView& view) const
{
    // Being const, this can't clear the lists, so those left from an earlier frame are passed
    // over.
    if (m_frame != Time::current().frame())
        return;
    std::vector<PaintVertex> corners;
    const auto add = [&](Vec3 point, Colour colour) {
        corners.push_back({view.lift(point, 1), {0, 0}, packColour(colour)});
    };
    const auto finish = [&] {
        addPolygon(list, corners, {});
        corners.clear();
    };
    for (const Face& face : m_faces) {
        for (const Vec3 corner : face.corners)
            add(corner, face.colour);
        finish();
    }
    for (const Sphere& sphere : m_spheres) { // without perspective it is a disc from every side
        for (int step = 0; step < Steps; ++step)
            add(sphere.centre + (view.right * onCircle(step).x + view.up * onCircle(step).y) * sphere.radius,
                sphere.colour);
        finish();
    }
    for (const Line& line : m_lines) {
        // At right angles to both the line and the view, 0.03 to each side, so that the full width
        // faces the viewer.
        const Vec3 aside = normalise(glm::cross(line.to - line.from, view.ahead)) * (LineWidth / 2);
        for (const Vec3 corner : {line.from - aside, line.from + aside, line.to + aside, line.to - aside})
            add(corner, line.colour);
        finish();
    }
}

} // namespace eng
