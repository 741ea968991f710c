#include "battle/hud/OverField.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace Corvane {

void PutOverField(eng::Rectangle& part, eng::Vec3 place)
{
    const auto cameras = eng::Camera::running();
    if (cameras.empty())
        return;
    const eng::Canvas* canvas = part.canvas();
    const auto local = part.parent()->toLocal(
        eng::Vec2(cameras.front()->worldToScreen(place)), canvas ? canvas->camera() : nullptr);
    if (local)
        part.setPosition(*local);
}

} // namespace Corvane
