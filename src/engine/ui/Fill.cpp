/*
 * Cuts a rectangle down to what a fill leaves of it and keeps the outline as the corners of a
 * triangle fan. The constructor picks a helper by kind and amount; an amount of 0 leaves no
 * corners. The partial helpers read the unclamped amount, which works because they are reached
 * just when it lies between 0 and 1.
 */
#include "engine/ui/Fill.h"

namespace eng {

FilledShape::FilledShape(const Rect& area, const Rect& drawn, const Fill& fill)
{
    const float amount = fill.kind == FillKind::Whole ? 1 : std::clamp(fill.amount, 0.f, 1.f);
    if (amount == 1)
        addRectangle(drawn);
    else if (amount > 0 && fill.kind == FillKind::Round)
        addRound(area.centre(), drawn, fill);
    else if (amount > 0)
        addPart(area, drawn, fill);
}

void FilledShape::addPart(const Rect& area, const Rect& drawn, const Fill& fill)
{
    // The cut is measured on the area, while the other edges stay those of `drawn`. An area from 0
    // to 100, drawn from -5 to 105 with amount 0.25, leaves -5 to 25, or 75 to 105 when reversed.
    Vec2 low(drawn.x, drawn.y), high(drawn.right(), drawn.top());
    const int axis = fill.kind == FillKind::Across ? 0 : 1;
    const float from = axis == 0 ? area.x : area.y, size = area.size()[axis];
    if (fill.isReversed)
        low[axis] = from + size * (1 - fill.amount);
    else
        high[axis] = from + size * fill.amount;
    addRectangle({low.x, low.y, high.x - low.x, high.y - low.y});
}

void FilledShape::addRectangle(const Rect& rectangle)
{
    add({rectangle.x, rectangle.y});
    add({rectangle.x, rectangle.top()});
    add({rectangle.right(), rectangle.top()});
    add({rectangle.right(), rectangle.y});
}

void FilledShape::addRound(Vec2 centre, const Rect& drawn, const Fill& fill)
{
    const float side = fill.isReversed ? -1.f : 1.f;
    const float end = fill.amount * 2 * Pi; // clockwise from the top
    // Seen from the centre, with the way round always clockwise.
    const float right = side > 0 ? drawn.right() - centre.x : centre.x - drawn.x;
    const float left = side > 0 ? centre.x - drawn.x : drawn.right() - centre.x;
    const float up = drawn.top() - centre.y, down = centre.y - drawn.y;
    const auto place = [&](Vec2 way) { add({centre.x + way.x * side, centre.y + way.y}); };

    // The centre must be the first corner, since the fan turns round it. At most 7 of the 8 places
    // get used: centre, top, four corners and the end.
    add(centre);
    place({0, up});
    for (const Vec2 corner : {Vec2(right, up), Vec2(right, -down), Vec2(-left, -down), Vec2(-left, up)}) {
        // With x first, the angle counts clockwise from the top. In a square, amount 0.25 ends at
        // 90 degrees: the corner at 45 is placed, the one at 135 ends the loop.
        float angle = std::atan2(corner.x, corner.y);
        if (angle < 0)
            angle += 2 * Pi;
        if (angle >= end)
            break;
        place(corner);
    }
    const Vec2 way(std::sin(end), std::cos(end));
    // The end lies where the ray meets the nearer edge; a ray parallel to an edge never meets it,
    // hence infinity.
    const float toSide = way.x > 0 ? right / way.x : way.x < 0 ? -left / way.x : INFINITY;
    const float toEnd = way.y > 0 ? up / way.y : way.y < 0 ? -down / way.y : INFINITY;
    place(way * std::min(toSide, toEnd));
}

} // namespace eng
