#include "ui/widgets/Slam.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

using eng::Ease;

void Slam(eng::Object& object)
{
    eng::tween::complete(object);
    const eng::Vec3 scale = object.localScale();
    object.setLocalScale(scale * 4.f);
    const eng::Sequence slam = eng::tween::sequence();
    slam.on(eng::Clock::Real).bindTo(object);
    slam.append(eng::tween::scale(object, scale, 0.35).ease(Ease::InCubic));
    slam.append(eng::tween::scale(object, scale * 0.65f, 0.08).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(object, scale * 1.15f, 0.12).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(object, scale * 0.7f, 0.08).ease(Ease::OutQuad));
    slam.append(eng::tween::scale(object, scale, 0.12).ease(Ease::OutBack));
}

} // namespace Corvane
