/*
 * Moves a scrolled thing along one axis: `follow` gathers the speed while a finger pushes, then
 * `advance` spends it frame by frame, and both share `speed`.
 */
#include "engine/ui/Glide.h"

#include <algorithm>
#include <cmath>

namespace eng {

void Glide::follow(float way, float seconds)
{
    // A step of 0.02 seconds moves the speed a fifth of the way to the new one; from 0.1 seconds
    // on the new one replaces it.
    if (seconds > 0) // smoothed: the last event before the finger leaves says little
        speed += (way / seconds - speed) * std::min(1.f, seconds * 10);
}

float Glide::advance(float back, float seconds, const Rules& rules)
{
    if (seconds <= 0)
        return 0;
    if (back != 0 && rules.bounds == ScrollBounds::Elastic) {
        // A critically damped spring, exact for any length of the frame.
        const float stiffness = 2 / rules.springSeconds, fading = std::exp(-stiffness * seconds);
        const float pull = (speed - stiffness * back) * seconds;
        const float way = back + (pull - back) * fading;
        speed = (speed - stiffness * pull) * fading;
        // Lands exactly on the bound, since the spring alone would only creep ever closer to it.
        if (std::abs(back - way) < rules.restSpeed / 10 && std::abs(speed) < rules.restSpeed) {
            speed = 0;
            return back;
        }
        return way;
    }
    // The power of the frame's length makes the slowing independent of the frame rate.
    speed = rules.hasInertia ? speed * std::pow(rules.slowing, seconds) : 0;
    if (std::abs(speed) < rules.restSpeed)
        speed = 0;
    float way = speed * seconds;
    if (back != 0 && rules.bounds == ScrollBounds::Clamped) {
        speed = 0;
        way = back;
    }
    return way;
}

float Glide::stretch(float beyond, float view)
{
    if (view <= 0)
        return 0;
    // Pulled as far as the view is long, it gives way by about 0.35 of the view.
    const float share = std::abs(beyond) / view;
    return std::copysign((1 - 1 / (share * 0.55f + 1)) * view, beyond);
}

} // namespace eng
