#pragma once

#include "engine/base/Values.h"

namespace eng {

class Camera;

/// The line of sight through a point of the screen. Without a camera: that of overlay canvases, whose world
/// is in pixels.
Ray screenRay(Vec2 screenPoint, const Camera* camera);

/// Where the ray meets the plane z = 0 of a matrix, in the matrix' own units; none when it is parallel or
/// behind.
std::optional<Vec2> meetPlane(const Ray& ray, const Mat4& plane);

} // namespace eng
