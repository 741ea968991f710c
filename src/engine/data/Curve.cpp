/*
 * Finds the two keys around a time and follows a cubic Bezier curve from one to the other. A time
 * outside the keys is first brought back by the wrap mode of its side. The search halves the list,
 * so the keys must already be in order of time; nothing here sorts them.
 */
#include "engine/data/Curve.h"

#include <algorithm>
#include <cmath>

namespace eng {

namespace {

constexpr float Third = 1.f / 3;

/// Brings a time outside the keys back between them.
float wrapped(float time, float start, float end, CurveWrap mode)
{
    const float length = end - start;
    // A single key has no length to divide by, so it clamps in each mode.
    if (mode == CurveWrap::Clamp || length <= 0)
        return std::clamp(time, start, end);
    // With keys from 0 to 2, time 2.5 is 1.25 turns: Loop gives 0.5, PingPong runs the second turn
    // backwards and gives 1.5. Rounding down also keeps the share positive before the first key.
    const float turns = (time - start) / length;
    const float whole = std::floor(turns);
    const float share = turns - whole;
    const bool isBackwards = mode == CurveWrap::PingPong && std::fmod(whole, 2.f) != 0;
    return start + length * (isBackwards ? 1 - share : share);
}

float bezier(float a, float b, float c, float d, float share)
{
    const float rest = 1 - share;
    return rest * rest * rest * a + 3 * rest * rest * share * b + 3 * rest * share * share * c
        + share * share * share * d;
}

/// Where on the way between two keys a time lies when weights, 0 to 1 each, bend the way.
float shareAt(float time, float out, float in)
{
    // With weights from 0 to 1 the time never runs backwards along the curve, so halving the
    // interval closes in on the right share.
    float low = 0, high = 1;
    for (int i = 0; i < 24; ++i) { // as fine as a float
        const float middle = (low + high) / 2;
        (bezier(0, out, 1 - in, 1, middle) < time ? low : high) = middle;
    }
    return (low + high) / 2;
}

bool hasWeight(WeightedMode mode, WeightedMode side)
{
    // The modes are used as bits: Both has to contain those of In and Out.
    return (static_cast<int>(mode) & static_cast<int>(side)) != 0;
}

float between(const CurveKey& from, const CurveKey& to, float time)
{
    // An infinite tangent on either side holds the first value until the next key is reached.
    if (!std::isfinite(from.outTangent) || !std::isfinite(to.inTangent))
        return from.value;
    const float length = to.time - from.time;
    const bool bendsOut = hasWeight(from.weightedMode, WeightedMode::Out);
    const bool bendsIn = hasWeight(to.weightedMode, WeightedMode::In);
    const float out = bendsOut ? std::clamp(from.outWeight, 0.f, 1.f) : Third;
    const float in = bendsIn ? std::clamp(to.inWeight, 0.f, 1.f) : Third;
    float share = (time - from.time) / length;
    if (bendsOut || bendsIn) // with thirds, time runs evenly
        share = shareAt(share, out, in);
    // The inner two values lie on the tangents. A key with value 0 and tangent 1, 3 before the
    // next, puts the first at 0 + 1/3 * 3 * 1 = 1.
    return bezier(from.value, from.value + out * length * from.outTangent,
        to.value - in * length * to.inTangent, to.value, share);
}

} // namespace

Curve Curve::constant(float value)
{
    Curve curve;
    curve.keys.emplace_back().value = value;
    return curve;
}

Curve Curve::linear(float startTime, float startValue, float endTime, float endValue)
{
    Curve curve = easeInOut(startTime, startValue, endTime, endValue);
    const float slope = (endValue - startValue) / (endTime - startTime);
    // Tangents of this slope put the inner values on the line itself: from 0 to 6 over a time of 3
    // they are 2 and 4.
    for (CurveKey& key : curve.keys)
        key.inTangent = key.outTangent = slope;
    return curve;
}

Curve Curve::easeInOut(float startTime, float startValue, float endTime, float endValue)
{
    Curve curve;
    curve.keys.resize(2);
    curve.keys[0].time = startTime;
    curve.keys[0].value = startValue;
    curve.keys[1].time = endTime;
    curve.keys[1].value = endValue;
    return curve;
}

float Curve::at(float time) const
{
    if (keys.empty())
        return 0;
    const float start = keys.front().time, end = keys.back().time;
    if (time < start)
        time = wrapped(time, start, end, preWrapMode);
    else if (time > end)
        time = wrapped(time, start, end, postWrapMode);
    // Looks for the first key later than the time. Of several keys at one time the last one
    // counts, and the two keys passed to `between` never have the same time, which it divides by.
    const auto next = std::upper_bound(
        keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    if (next == keys.begin())
        return keys.front().value;
    return next == keys.end() ? keys.back().value : between(next[-1], *next, time);
}

} // namespace eng
