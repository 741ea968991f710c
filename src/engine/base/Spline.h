#pragma once

namespace eng {

/// A smooth way from b (at 0) to c (at 1) that a and d, the points before and behind, give its directions:
/// Catmull-Rom.
template <class Point> constexpr Point splineBetween(Point a, Point b, Point c, Point d, float share)
{
    return b
        + 0.5f * share
        * (c - a + share * (2.f * a - 5.f * b + 4.f * c - d + share * (3.f * (b - c) + d - a)));
}

} // namespace eng
