/*
 * Computes how far a movement has come from how much of its time has passed. `ease` settles both
 * ends itself and then picks the curve. Most curves exist only in their "in" form, from which
 * `easeInFamily` makes the "out" and "in-out" ones by turning and halving.
 */
#include "engine/motion/Ease.h"

#include "engine/base/Maths.h"

namespace eng {

namespace {

float inSine(float t)
{
    return 1 - std::cos(t * Pi / 2);
}
float inQuad(float t)
{
    return t * t;
}
float inCubic(float t)
{
    return t * t * t;
}
float inQuart(float t)
{
    return t * t * t * t;
}
float inQuint(float t)
{
    return t * t * t * t * t;
}
float inExpo(float t)
{
    // Gives about 0.001 at 0, not 0; `ease` answers for the start before it gets here.
    return std::exp2(10 * (t - 1));
}
float inCircular(float t)
{
    return 1 - std::sqrt(1 - t * t);
}

constexpr float Overshoot = 1.70158f; // 10 % beyond the end
constexpr float OvershootTwice = Overshoot * 1.525f; // the same 10 % when each half has its own
float inBackBy(float overshoot, float t)
{
    // Below 0 while t is less than overshoot / (overshoot + 1), about 0.63 for `Overshoot`, and
    // exactly 1 at the end.
    return t * t * ((overshoot + 1) * t - overshoot);
}
float inBack(float t)
{
    return inBackBy(Overshoot, t);
}
float inBackTwice(float t)
{
    return inBackBy(OvershootTwice, t);
}

float outBounce(float t)
{
    constexpr float Steepness = 7.5625f,
                    Width = 2.75f; // four arcs of 1, 1/2, 1/4 and 1/8 of the first one's width
    // Each arc reaches 1 where the next begins: at 1 / 2.75 the first gives 7.5625 / 7.5625.
    if (t < 1 / Width)
        return Steepness * t * t;
    if (t < 2 / Width)
        return Steepness * (t - 1.5f / Width) * (t - 1.5f / Width) + 0.75f;
    if (t < 2.5f / Width)
        return Steepness * (t - 2.25f / Width) * (t - 2.25f / Width) + 0.9375f;
    return Steepness * (t - 2.625f / Width) * (t - 2.625f / Width) + 0.984375f;
}

/// The eases that come as in, out and in-out, in the enumeration's order.
struct Family {
    float (*in)(float);
    float (*inTwice)(float); // for each half of in-out
};
constexpr Family Families[] = {
    {inSine, inSine},
    {inQuad, inQuad},
    {inCubic, inCubic},
    {inQuart, inQuart},
    {inQuint, inQuint},
    {inExpo, inExpo},
    {inCircular, inCircular},
    {inBack, inBackTwice},
};

float easeInFamily(Ease ease, float t)
{
    // `OutQuad` is 4 places after `InSine`: 4 / 3 is family 1, 4 % 3 is its "out". So `Families`
    // has to keep the enumeration's order, with three eases to each family.
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const Family& family = Families[index / 3];
    switch (index % 3) {
    case 0:
        return family.in(t);
    case 1:
        // The "in" curve turned by half a circle: `OutQuad` at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
        return 1 - family.in(1 - t);
    default:
        // Each half runs the whole curve at half size: `InOutQuad` gives 0.125 at 0.25 and 0.875
        // at 0.75.
        return t < 0.5f ? family.inTwice(2 * t) / 2 : 1 - family.inTwice(2 - 2 * t) / 2;
    }
}

} // namespace

float ease(Ease ease, float time)
{
    // Written this way round so that a time that is not a number gives 0 too.
    if (!(time > 0))
        return 0;
    if (time >= 1)
        return 1;
    switch (ease) {
    case Ease::Linear:
        return time;
    case Ease::OutElastic:
        return easeOutElastic(time, 1, 0.3f);
    case Ease::OutBounce:
        return outBounce(time);
    case Ease::Smooth:
        return time * time * (3 - 2 * time);
    case Ease::Hold:
        return 0;
    default:
        return easeInFamily(ease, time);
    }
}

float easeOutElastic(float time, float amplitude, float period)
{
    if (!(time > 0))
        return 0;
    if (time >= 1)
        return 1;
    // Below 1, the arc sine that follows would have no result.
    amplitude = std::max(amplitude, 1.0f);
    // At time 0 the sine is then -1 / amplitude, which makes the sum 0. Amplitude 1 and period 0.3
    // give a shift of 0.075.
    const float shift = period / (2 * Pi) * std::asin(1 / amplitude); // so that it starts at 0
    return 1 + amplitude * std::exp2(-10 * time) * std::sin((time - shift) * 2 * Pi / period);
}

} // namespace eng
