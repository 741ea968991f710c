/*
 * Makes the line of sight through a screen point and finds where such a line crosses a plane,
 * computed in the plane's own space.
 */
#include "engine/ui/Projection.h"

#include "engine/render/Camera.h"

namespace eng {

Ray screenRay(Vec2 screenPoint, const Camera* camera)
{
    return camera ? camera->screenRay(screenPoint) : Ray{Vec3(screenPoint, -1), Vec3(0, 0, 1)};
}

std::optional<Vec2> meetPlane(const Ray& ray, const Mat4& plane)
{
    const Mat4 inwards = glm::inverse(plane);
    const Vec3 origin(inwards * Vec4(ray.origin, 1)), way(inwards * Vec4(ray.direction, 0));
    const float distance = -origin.z / way.z;
    // Negated so that NaN, as from 0 / 0, is refused too.
    if (!(distance >= 0) || !std::isfinite(distance)) // also a plane of size 0
        return {};
    return Vec2(origin + way * distance);
}

} // namespace eng
