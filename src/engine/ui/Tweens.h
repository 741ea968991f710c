#pragma once

#include "engine/motion/Tweens.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

/// What can be tweened in canvases, beside the placement of their objects.
namespace eng::tween {

inline Tween alpha(Group& group, float to, double seconds)
{
    return property<&Group::alpha, &Group::setAlpha>(group, to, seconds);
}
inline Tween alpha(Graphic& graphic, float to, double seconds)
{
    return property<&Graphic::alpha, &Graphic::setAlpha>(graphic, to, seconds);
}
inline Tween colour(Graphic& graphic, Colour to, double seconds)
{
    return property<&Graphic::colour, &Graphic::setColour>(graphic, to, seconds);
}
inline Tween fill(Image& image, float to, double seconds)
{
    return property<&Image::fillAmount, &Image::setFillAmount>(image, to, seconds);
}

/// Its distance from its anchors.
inline Tween position(Rectangle& rectangle, Vec2 to, double seconds)
{
    return property<&Rectangle::position, &Rectangle::setPosition>(rectangle, to, seconds);
}
inline Tween size(Rectangle& rectangle, Vec2 to, double seconds)
{
    return property<&Rectangle::size, [](Rectangle& moved, Vec2 size) { moved.setSize(size); }>(
        rectangle, to, seconds);
}

/// To a normalised position: 1 is the top or the right end.
inline Tween scroll(ScrollView& view, Vec2 to, double seconds)
{
    return property<&ScrollView::normalisedPosition,
        [](ScrollView& moved, Vec2 position) { moved.setNormalisedPosition(position); }>(view, to, seconds);
}

} // namespace eng::tween
