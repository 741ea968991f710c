#pragma once

#include "engine/types/Described.h"

namespace eng {

// clang-format off
ENUMERATION(Ease,
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCircular, OutCircular, InOutCircular,
    InBack, OutBack, InOutBack,
    OutElastic,
    OutBounce,
    Smooth, // at rest at both ends: how models move between their keys
    Hold // stays, then jumps
)
// clang-format on

/// How far a movement has come when `time` of it has passed, both 0..1; back and elastic ones overshoot. The
/// ends are exact.
float ease(Ease ease, float time);

/// `period`: of one swing, in shares of the whole movement; `amplitude` below 1 counts as 1.
float easeOutElastic(float time, float amplitude, float period);

} // namespace eng
