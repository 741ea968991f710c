#pragma once

#include "engine/types/Described.h"

namespace eng {

ENUMERATION(WeightedMode, None, In, Out, Both)
ENUMERATION(CurveWrap, Clamp, Loop, PingPong)

struct CurveKey {
    DESCRIBED(CurveKey)
    FIELD(float, time) = 0;
    FIELD(float, value) = 0;
    FIELD(float, inTangent) = 0; // value per time; an infinite one makes a step
    FIELD(float, outTangent) = 0;
    FIELD(float, inWeight) = 1.f / 3; // how far the tangent reaches, as a share of the way to the next key
    FIELD(float, outWeight) = 1.f / 3;
    FIELD(WeightedMode, weightedMode) = WeightedMode::None; // which of the weights count; else a third
    FIELD(int, tangentMode) = 0; // kept for editors
};

/// A value over time, smooth between keys that stand in order of time.
class Curve {
    DESCRIBED(Curve)
public:
    FIELD(std::vector<CurveKey>, keys);
    FIELD(CurveWrap, preWrapMode) = CurveWrap::Clamp; // before the first key
    FIELD(CurveWrap, postWrapMode) = CurveWrap::Clamp;

    static Curve constant(float value);
    static Curve linear(float startTime, float startValue, float endTime, float endValue);
    static Curve easeInOut(float startTime, float startValue, float endTime, float endValue);

    float at(float time) const; // 0 without keys
    float length() const { return keys.empty() ? 0 : keys.back().time; } // the time of the last key
};

} // namespace eng
