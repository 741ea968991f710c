/*
 * Flies a dragon across the sky on a sine wave and takes down the lanterns that its fire passes.
 */
#include "minigames/orbs/DragonFlight.h"

#include "engine/motion/Tweens.h"

#include <numbers>

namespace Corvane {

eng::Tween DragonFlight::Fly(double seconds)
{
    m_Dragon->setActive(true);
    m_Fire->play();
    return eng::tween::value<float>(0, 1, seconds, [this](float way) { FlyTo(way); })
        .ease(eng::Ease::Linear)
        .bindTo(*this)
        .onEnded([dragon = m_Dragon] {
            if (dragon)
                dragon->setActive(false);
        });
}

void DragonFlight::FlyTo(float way)
{
    const float x = eng::mix(m_From, m_To, way), wave = 3 * std::numbers::pi_v<float> * way;
    m_Dragon->setLocalPosition({x, m_Height + 2 * std::sin(wave), -5});
    auto& sky = *object().get<LanternSky>();
    // With a reach of 5 and a burn of 1.6, a lantern at 0 starts to shrink when the dragon is at
    // -5 and is gone at -3.4.
    for (size_t i = 0; i < sky.Count(); ++i)
        sky.TakeDown(i, (x + m_Reach - sky.PlaceOf(i).x) / m_Burn);
}

} // namespace Corvane
