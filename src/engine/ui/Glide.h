#pragma once

#include "engine/types/Described.h"

namespace eng {

ENUMERATION(ScrollBounds, Free, Elastic, Clamped)

/// How something that a finger has pushed goes on by itself, along one axis and in any unit.
class Glide {
public:
    struct Rules {
        ScrollBounds bounds = ScrollBounds::Elastic;
        bool hasInertia = true;
        float slowing = 0.135f; // what is left of the speed after a second
        float springSeconds = 0.1f; // how long it takes to come back within the bounds, about
        float restSpeed = 1; // units a second that count as rest
    };

    float speed = 0; // units a second

    /// A finger has moved it.
    void follow(float way, float seconds);
    /// A frame without a finger. `back` is the way back within the bounds, 0 inside. Answers the way it goes.
    float advance(float back, float seconds, const Rules& rules);

    /// How far a finger pulls it beyond an elastic bound: less and less, never as far as the view is long.
    static float stretch(float beyond, float view);
};

} // namespace eng
