/*
 * Stateless arithmetic on rectangles: Fit finds the game's part of a window, Intersect trims an
 * area to another, RelativeTo turns pixels into shares that can serve as anchors, and ScreenScale
 * gives a canvas its scale. Fit and RelativeTo answer an empty rectangle where there is no room.
 */
#include "ui/viewport/ViewportGeometry.h"

#include "engine/base/Error.h"

#include <cmath>

namespace Corvane::ViewportGeometry {

eng::Rect Fit(eng::Vec2 display, float bottomReservation, float minimumAspect, float maximumAspect)
{
    // Negated, so that NaN is refused too.
    if (!(minimumAspect > 0) || !(maximumAspect >= minimumAspect))
        throw eng::Error(eng::ErrorKind::Argument, "the viewport's aspects make no range");
    const float bottom = std::clamp(bottomReservation, 0.f, std::max(display.y, 0.f));
    const float width = display.x, height = display.y - bottom;
    if (!(width > 0) || !(height > 0))
        return {};
    // A thousandth of a pixel more, or rounding would cost a whole one.
    const auto whole = [](float size) { return std::max(std::floor(size + 0.001f), 1.f); };
    eng::Vec2 fitted(width, height);
    // With 1920 by 1080 and a minimum of 1.25, 1080 is less than 2400: the width becomes 1080 /
    // 1.25 = 864, and x (1920 - 864) / 2 = 528.
    if (height + 0.001f < width * minimumAspect)
        fitted.x = whole(height / minimumAspect);
    else if (height > width * maximumAspect + 0.001f)
        fitted.y = whole(width * maximumAspect);
    return {
        std::floor((width - fitted.x) / 2), bottom + std::floor((height - fitted.y) / 2), fitted.x, fitted.y};
}

eng::Rect Intersect(const eng::Rect& one, const eng::Rect& other)
{
    // Areas that don't meet shrink to size 0 at the nearest edge. The other one's size must not be
    // negative, as std::clamp needs ordered bounds.
    const float left = std::clamp(one.x, other.x, other.right());
    const float bottom = std::clamp(one.y, other.y, other.top());
    return {left, bottom, std::max(std::clamp(one.right(), other.x, other.right()) - left, 0.f),
        std::max(std::clamp(one.top(), other.y, other.top()) - bottom, 0.f)};
}

eng::Rect RelativeTo(const eng::Rect& part, const eng::Rect& container)
{
    if (!(container.width > 0) || !(container.height > 0))
        return {};
    return {(part.x - container.x) / container.width, (part.y - container.y) / container.height,
        part.width / container.width, part.height / container.height};
}

float ScreenScale(eng::Vec2 view)
{
    struct Match {
        float HighestAspect; // height by width
        float Share; // 0: only the width counts, 1: only the height
    };
    // Must ascend, as the first row that reaches the aspect wins; above 1.7 the share stays 0.
    constexpr Match Matches[] = {{1.2f, 0.8f}, {1.5f, 0.65f}, {1.6f, 0.5f}, {1.7f, 0.3f}};

    const float aspect = view.y / view.x;
    float share = 0;
    for (const Match& match : Matches)
        if (aspect <= match.HighestAspect) {
            share = match.Share;
            break;
        }
    // 1200 by 1600 has an aspect of 1.33, so a share of 0.65: 1.11^0.35 * 0.83^0.65 makes about
    // 0.92.
    const eng::Vec2 ratio = view / eng::Vec2(1080, ScreenHeight);
    return std::pow(ratio.x, 1 - share) * std::pow(ratio.y, share);
}

} // namespace Corvane::ViewportGeometry
