#include "device/debug/GizmosExtension.h"

#include "engine/render/Camera.h"
#include "engine/render/Gizmos.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Corvane {

namespace {

using eng::Vec3;

constexpr Vec3 WorldUp(0, 1, 0), WorldRight(1, 0, 0), WorldForward(0, 0, 1);

bool IsZero(Vec3 vector)
{
    return glm::dot(vector, vector) < 1e-10f;
}

Vec3 AnyPerpendicular(Vec3 vector)
{
    return eng::normalise(
        glm::cross(vector, std::abs(eng::normalise(vector).y) < 0.9f ? WorldUp : WorldRight));
}

/// Turns `from` towards `to`, and its length too.
Vec3 Slerp(Vec3 from, Vec3 to, float share)
{
    const float length = eng::mix(glm::length(from), glm::length(to), share);
    const float cosine = std::clamp(glm::dot(eng::normalise(from), eng::normalise(to)), -1.f, 1.f);
    if (cosine > 0.9999f)
        return eng::mix(from, to, share);
    const Vec3 axis = cosine < -0.9999f ? AnyPerpendicular(from) : eng::normalise(glm::cross(from, to));
    return glm::angleAxis(std::acos(cosine) * share, axis) * eng::normalise(from) * length;
}

/// Two directions across `along`, as long as the radius.
struct Across {
    Across(Vec3 along, float radius)
        : Up(eng::normalise(along) * radius)
        , Forward(Slerp(Up, -Up, 0.5f))
        , Right(eng::normalise(glm::cross(Up, Forward)) * radius)
    {
    }
    std::array<Vec3, 4> Sides() const { return {Right, -Right, Forward, -Forward}; }

    Vec3 Up, Forward, Right;
};

void Line(Vec3 from, Vec3 to)
{
    eng::Gizmos::current().line(from, to);
}

void Edges(const std::array<Vec3, 8>& corners)
{
    for (size_t i = 0; i < 4; ++i) {
        Line(corners[i], corners[(i + 1) % 4]);
        Line(corners[i + 4], corners[(i + 1) % 4 + 4]);
        Line(corners[i], corners[i + 4]);
    }
}

} // namespace

ColorScope::ColorScope(eng::Colour color)
    : oldColor(eng::Gizmos::current().pen)
{
    if (color != eng::Colour{0, 0, 0, 0})
        eng::Gizmos::current().pen = color;
}

ColorScope::~ColorScope()
{
    eng::Gizmos::current().pen = oldColor;
}

// --- boxes

GizmosExtension::Box::Box(Vec3 centre, Vec3 half, const eng::Quat& orientation)
    : localFrontTopLeft(-half.x, half.y, -half.z)
    , localFrontTopRight(half.x, half.y, -half.z)
    , localFrontBottomLeft(-half.x, -half.y, -half.z)
    , localFrontBottomRight(half.x, -half.y, -half.z)
    , origin(centre)
{
    Rotate(orientation);
}

void GizmosExtension::Box::Rotate(const eng::Quat& orientation)
{
    for (Vec3* corner :
        {&localFrontTopLeft, &localFrontTopRight, &localFrontBottomLeft, &localFrontBottomRight})
        *corner = orientation * *corner;
}

std::array<Vec3, 8> GizmosExtension::Box::Corners() const
{
    return {origin + localFrontTopLeft, origin + localFrontTopRight, origin + localFrontBottomRight,
        origin + localFrontBottomLeft, origin - localFrontBottomRight, origin - localFrontBottomLeft,
        origin - localFrontTopLeft, origin - localFrontTopRight};
}

Vec3 GizmosExtension::RotatePointAroundPivot(Vec3 point, Vec3 pivot, const eng::Quat& rotation)
{
    return pivot + rotation * (point - pivot);
}

Vec3 GizmosExtension::CastCenterOnCollision(Vec3 origin, Vec3 direction, float hitInfoDistance)
{
    return origin + eng::normalise(direction) * hitInfoDistance;
}

void GizmosExtension::DrawBox(const Box& box, Colour color)
{
    const ColorScope scope(color);
    Edges(box.Corners());
}

void GizmosExtension::DrawBox(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation, Colour color)
{
    DrawBox(Box(origin, halfExtents, orientation), color);
}

void GizmosExtension::DrawBounds(const eng::Box& bounds, Colour color)
{
    DrawBox(Box(bounds.centre, bounds.extents), color);
}

void GizmosExtension::DrawBoxCastOnHit(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation,
    Vec3 direction, float hitInfoDistance, Colour color)
{
    DrawBox(CastCenterOnCollision(origin, direction, hitInfoDistance), halfExtents, orientation, color);
}

void GizmosExtension::DrawBoxCastBox(
    Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation, Vec3 direction, float distance, Colour color)
{
    const Box first(origin, halfExtents, orientation);
    const Box last(CastCenterOnCollision(origin, direction, distance), halfExtents, orientation);
    const ColorScope scope(color);
    for (size_t i = 0; i < 8; ++i)
        Line(first.Corners()[i], last.Corners()[i]);
    DrawBox(first);
    DrawBox(last);
}

void GizmosExtension::DrawLocalCube(const eng::Mat4& space, Vec3 size, Colour color, Vec3 center)
{
    const ColorScope scope(color);
    std::array<Vec3, 8> corners = Box(center, (IsZero(size) ? Vec3(1) : size) / 2.f).Corners();
    for (Vec3& corner : corners)
        corner = Vec3(space * eng::Vec4(corner, 1));
    Edges(corners);
}

void GizmosExtension::DrawLocalCube(const eng::Object& transform, Vec3 size, Colour color)
{
    DrawBox(transform.position(), size / 2.f, transform.rotation(), color);
}

// --- lines

void GizmosExtension::DrawPoint(Vec3 position, Colour color, float scale)
{
    const ColorScope scope(color);
    for (const Vec3 axis : {WorldUp, WorldRight, WorldForward})
        Line(position + axis * (scale / 2), position - axis * (scale / 2));
}

void GizmosExtension::DrawLine(Vec3 from, Vec3 to, Colour color)
{
    const ColorScope scope(color);
    Line(from, to);
}

void GizmosExtension::DrawRay(Vec3 position, Vec3 direction, Colour color)
{
    DrawLine(position, position + direction, color);
}

void GizmosExtension::DrawDirection(Vec3 position, Vec3 direction, float distance, Colour color)
{
    DrawLine(position, position + direction * distance, color);
}

void GizmosExtension::DrawDirection(const eng::Object& self, Colour color)
{
    DrawDirection(self.position(), WorldForward, self.localScale().x, color);
}

void GizmosExtension::DrawArrow(Vec3 position, Vec3 direction, Colour color, float angle, float headLength)
{
    if (IsZero(direction))
        return;
    if (angle != 0)
        DrawCone(position + direction, -direction * std::clamp(headLength, 0.f, 1.f), color, std::abs(angle));
    DrawRay(position, direction, color);
}

// --- round ones

void GizmosExtension::DrawCircle(Vec3 position, Vec3 up, Colour color, float radius)
{
    constexpr int Steps = 90;
    const ColorScope scope(color);
    const Across across(IsZero(up) ? WorldUp : up, radius);
    const auto at = [&](int step) {
        const float turn = eng::toRadians(360.f / Steps * static_cast<float>(step));
        return position + across.Right * std::cos(turn) + across.Forward * std::sin(turn);
    };
    for (int step = 0; step < Steps; ++step)
        Line(at(step), at(step + 1));
}

void GizmosExtension::DrawCylinder(Vec3 start, Vec3 end, Colour color, float radius)
{
    const ColorScope scope(color);
    const Across across(end - start, radius);
    for (const Vec3 centre : {start, end, (start + end) / 2.f})
        DrawCircle(centre, across.Up, {0, 0, 0, 0}, radius);
    for (const Vec3 side : across.Sides())
        Line(start + side, end + side);
    for (const Vec3 centre : {start, end})
        for (const Vec3 side : {across.Right, across.Forward})
            Line(centre - side, centre + side);
}

void GizmosExtension::DrawCone(Vec3 position, Vec3 direction, Colour color, float angle)
{
    const ColorScope scope(color);
    const float open = std::clamp(angle / 90, 0.f, 1.f), length = glm::length(direction);
    const Across across(direction, length);
    const Vec3 ahead = eng::normalise(direction);
    const float slope = glm::dot(eng::normalise(Slerp(direction, across.Forward, open)), ahead);
    const float side = slope > 1e-6f ? length / slope : 0; // where it meets the far end
    for (const Vec3 aside : {across.Forward, -across.Forward, across.Right, -across.Right})
        DrawRay(position, eng::normalise(Slerp(direction, aside, open)) * side);
    const Vec3 edge = eng::normalise(Slerp(direction, across.Forward, open)) * side;
    for (const float share : {1.f, 0.5f})
        DrawCircle(position + direction * share, direction, {0, 0, 0, 0},
            glm::length(direction * share - edge * share));
}

void GizmosExtension::DrawCapsule(Vec3 point1, Vec3 point2, float radius, Colour color)
{
    const ColorScope scope(color);
    if (IsZero(point1 - point2))
        return DrawWireSphere(point1, radius);
    constexpr int Steps = 25; // of a quarter
    const Across across(point2 - point1, radius);
    for (const Vec3 side : across.Sides())
        Line(point1 + side, point2 + side);
    for (const auto& [centre, outwards] : {std::pair(point1, -across.Up), std::pair(point2, across.Up)}) {
        DrawCircle(centre, across.Up, {0, 0, 0, 0}, radius);
        for (int step = 1; step <= Steps; ++step)
            for (const Vec3 side : across.Sides())
                Line(centre + Slerp(side, outwards, static_cast<float>(step) / Steps),
                    centre + Slerp(side, outwards, static_cast<float>(step - 1) / Steps));
    }
}

void GizmosExtension::DrawWireSphere(Vec3 position, float radius, Colour color)
{
    const ColorScope scope(color);
    eng::Gizmos::current().wireSphere(position, radius);
}

// --- faces

void GizmosExtension::DrawSphere(Vec3 position, float radius, Colour color)
{
    const ColorScope scope(color);
    eng::Gizmos::current().sphere(position, radius);
}

void GizmosExtension::DrawSphere(const eng::Object& self, Colour color)
{
    DrawSphere(self.position(), self.localScale().x, color);
}

void GizmosExtension::DrawPlane(Vec3 start, Vec3 end, Vec3 upward, float height, Colour color)
{
    if (IsZero(end - start))
        return;
    const ColorScope scope(color);
    const Vec3 up = eng::look(end - start, upward) * WorldUp * height;
    eng::Gizmos::current().face(std::array{start, end, end + up, start + up});
}

void GizmosExtension::DrawPlane(const eng::Object& self, float width, float height, Colour color)
{
    DrawPlane(self.position(), self.position() + self.forward() * width, self.up(), height, color);
}

void GizmosExtension::DrawFrustum(const eng::Camera& camera, Colour color)
{
    const ColorScope scope(color);
    std::array<Vec3, 8> corners;
    for (size_t i = 0; i < 8; ++i) {
        const float x = i % 4 == 1 || i % 4 == 2 ? 1 : 0, y = i % 4 > 1 ? 1 : 0;
        corners[i] = camera.viewportToWorld({x, y, i < 4 ? camera.nearest() : camera.farthest()});
    }
    Edges(corners);
}

} // namespace Corvane
