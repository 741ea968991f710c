/*
 * Sends the objects of a LanternSky up as rockets and lets them drop into place again. Launch
 * leaves its rocket tilted in the air with the burn particles on, so Burst has to follow once the
 * tween is over. Drop takes the current positions as landing places, so the sky must be hung
 * before it is called.
 */
#include "minigames/orbs/Fireworks.h"

#include "engine/data/Random.h"
#include "engine/motion/Tweens.h"

#include <numeric>

namespace Corvane {

eng::Tween Fireworks::Launch(size_t index)
{
    constexpr float LeastRise = 1.5f, MostAside = 0.5f; // of its rise; farther, and it would lie down
    const auto& sky = *object().get<LanternSky>();
    eng::Object& rocket = sky.Lantern(index);
    const eng::Vec3 from = rocket.localPosition();
    const float toMiddle = sky.MiddleOf(index).y - rocket.position().y;
    const float x = eng::visualRandom().range(m_LowestTarget.x, m_HighestTarget.x);
    const float y = eng::visualRandom().range(m_LowestTarget.y, m_HighestTarget.y) - toMiddle;
    // The height to rise has a floor: a rocket at 4 that is to reach 4.7 rises 1.5 instead of 0.7,
    // and may then drift 0.75 to either side.
    const float rise = std::max(y - from.y, LeastRise), aside = rise * MostAside;
    const eng::Vec3 to(std::clamp(x, from.x - aside, from.x + aside), from.y + rise, m_HighestTarget.z);
    // The middle point of a quadratic curve. It lies straight above the start, so the rocket
    // leaves upwards and leans over later.
    const eng::Vec3 bend(from.x, from.y + rise / 2, to.z);
    m_BurnParticles->play();
    return eng::tween::value<float>(0, 1, 0.9,
        [this, &rocket, from, bend, to](float way) {
            const eng::Vec3 at = eng::mix(eng::mix(from, bend, way), eng::mix(bend, to, way), way);
            const eng::Vec3 step = at - rocket.localPosition();
            // A tiny step has no useful direction, so the last angle stays. The step is measured
            // from the old position, hence the turn comes before the move.
            if (glm::length(step) > 0.01f)
                rocket.setLocalAngles({0, 0, glm::degrees(std::atan2(-step.x, step.y))});
            rocket.setLocalPosition(at);
            m_BurnParticles->object().setLocalPosition(at);
        })
        .ease(eng::Ease::InQuad)
        .bindTo(rocket);
}

void Fireworks::Burst(size_t index)
{
    const auto& sky = *object().get<LanternSky>();
    eng::Object& rocket = sky.Lantern(index);
    m_BurnParticles->stop();
    m_ExplosionParticles->object().setPosition(sky.MiddleOf(index));
    m_ExplosionParticles->play();
    rocket.setActive(false);
    rocket.setLocalAngles({});
}

eng::Tween Fireworks::Drop()
{
    auto& sky = *object().get<LanternSky>();
    std::vector<size_t> order(sky.Count());
    std::iota(order.begin(), order.end(), size_t{0});
    std::ranges::sort(order, {},
        [&](size_t rocket) { return std::pair(glm::distance(sky.PlaceOf(rocket), sky.PlaceOf(0)), rocket); });
    const eng::Sequence all = eng::tween::sequence();
    for (size_t i = 0; i < order.size(); ++i) {
        eng::Object& rocket = sky.Lantern(order[i]);
        const eng::Vec3 place = rocket.localPosition();
        // Lifted at once and not when its own tween starts, or it would be seen hanging in place
        // while it waits its turn.
        rocket.setLocalPosition(place + eng::Vec3(0, 20, 0));
        // The first starts at 0, the next two at 0.1, the two after them at 0.22.
        all.insert(i == 0 ? 0 : 0.1 + 0.12 * static_cast<double>((i - 1) / 2), // in pairs
            eng::tween::moveLocal(rocket, place, 0.7).ease(eng::Ease::OutBounce));
    }
    return all;
}

} // namespace Corvane
