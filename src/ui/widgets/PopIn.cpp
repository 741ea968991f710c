#include "ui/widgets/PopIn.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

void PopIn(eng::Object& object, size_t number)
{
    constexpr double Seconds = 0.25;
    object.setLocalScale(eng::Vec3(0));
    eng::tween::scale(object, 1, Seconds)
        .delay(SecondsBetweenPops * static_cast<double>(number))
        .ease(eng::Ease::OutBack)
        .on(eng::Clock::Real);
}

} // namespace Corvane
