#pragma once

#include "engine/base/Values.h"

#include <array>

namespace eng {
class Camera;
class Object;
}

namespace Corvane {

/// Draws in another colour until it ends; clear black keeps the present one.
class ColorScope {
public:
    explicit ColorScope(eng::Colour color);
    ColorScope(const ColorScope&) = delete;
    ~ColorScope();

private:
    eng::Colour oldColor;
};

/// Shapes over the field, for one frame, to look at what queries and aims see. Clear black means the present
/// colour; angles are degrees. Nothing in the game draws any: call them while you search.
class GizmosExtension {
    using Vec3 = eng::Vec3;
    using Colour = eng::Colour;
    static constexpr Colour Present{0, 0, 0, 0};

public:
    /// A box that may be turned. Its front is the side towards -z.
    struct Box {
        Box(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation = {1, 0, 0, 0});
        void Rotate(const eng::Quat& orientation);
        /// Front top left, top right, bottom right, bottom left; then the same of the back.
        std::array<Vec3, 8> Corners() const;

        Vec3 localFrontTopLeft, localFrontTopRight, localFrontBottomLeft, localFrontBottomRight, origin;
    };

    static Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, const eng::Quat& rotation);
    static Vec3 CastCenterOnCollision(Vec3 origin, Vec3 direction, float hitInfoDistance);

    static void DrawPoint(Vec3 position, Colour color = Present, float scale = 1);
    static void DrawRay(Vec3 position, Vec3 direction, Colour color = Present);
    static void DrawLine(Vec3 from, Vec3 to, Colour color = Present);
    static void DrawBounds(const eng::Box& bounds, Colour color = Present);
    static void DrawCircle(Vec3 position, Vec3 up = Vec3(0), Colour color = Present, float radius = 1);
    static void DrawCylinder(Vec3 start, Vec3 end, Colour color = Present, float radius = 1);
    static void DrawCone(Vec3 position, Vec3 direction, Colour color = Present, float angle = 45);
    static void DrawArrow(
        Vec3 position, Vec3 direction, Colour color = Present, float angle = 15, float headLength = 0.3f);
    static void DrawCapsule(Vec3 point1, Vec3 point2, float radius = 1, Colour color = Present);
    static void DrawFrustum(const eng::Camera& camera, Colour color = Present);
    static void DrawPlane(Vec3 start, Vec3 end, Vec3 upward, float height = 1, Colour color = Present);
    static void DrawPlane(const eng::Object& self, float width, float height = 1, Colour color = Present);
    static void DrawSphere(Vec3 position, float radius, Colour color = Present);
    static void DrawSphere(const eng::Object& self, Colour color = Present); // as large as its scale says
    static void DrawWireSphere(Vec3 position, float radius, Colour color = Present);
    static void DrawDirection(Vec3 position, Vec3 direction, float distance = 1, Colour color = Present);
    static void DrawDirection(const eng::Object& self, Colour color = Present); // always along the world's z
    static void DrawBox(const Box& box, Colour color = Present);
    static void DrawBox(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation, Colour color = Present);
    static void DrawBoxCastOnHit(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation, Vec3 direction,
        float hitInfoDistance, Colour color = Present);
    static void DrawBoxCastBox(Vec3 origin, Vec3 halfExtents, const eng::Quat& orientation, Vec3 direction,
        float distance, Colour color = Present);
    /// The unit cube where no size is given.
    static void DrawLocalCube(
        const eng::Mat4& space, Vec3 size = Vec3(0), Colour color = Present, Vec3 center = Vec3(0));
    static void DrawLocalCube(const eng::Object& transform, Vec3 size, Colour color = Present);
};

} // namespace Corvane
