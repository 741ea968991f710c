/*
 * Projects a place in the world through the first running camera into the local coordinates of a
 * rectangle. Without a running camera there is no result: PutOverField then leaves the part where
 * it was, and IsSeenBelow answers false.
 */
#include "battle/hud/OverField.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace Corvane {

namespace {

std::optional<eng::Vec2> FindIn(const eng::Rectangle& part, eng::Vec3 place)
{
    const auto cameras = eng::Camera::running();
    if (cameras.empty())
        return {};
    const eng::Canvas* canvas = part.canvas();
    return part.toLocal(
        eng::Vec2(cameras.front()->worldToScreen(place)), canvas ? canvas->camera() : nullptr);
}

} // namespace

void PutOverField(eng::Rectangle& part, eng::Vec3 place)
{
    // Measured in the parent, because that is the space the part's position is set in.
    if (const auto local = FindIn(*part.parent(), place))
        part.setPosition(*local);
}

bool IsSeenBelow(const eng::Rectangle& part, eng::Vec3 place)
{
    const auto local = FindIn(part, place);
    return local && local->y < part.area().y;
}

} // namespace Corvane
