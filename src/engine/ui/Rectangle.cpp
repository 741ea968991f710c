/*
 * Computes where an element lies from its anchors, offsets and pivot, asking the parent for its
 * size on each read. Only the nearest canvas is remembered, and only while a global version number
 * stays the same. Setters leave early when nothing changes. Otherwise a mere shift reports a
 * changed placement, while a possible change of size also goes to the canvas and the layout queue.
 */
#include "engine/ui/Rectangle.h"

#include "engine/base/Error.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Projection.h"

namespace eng {

namespace {

// Starts above the 0 that each rectangle begins with, so the first canvas() searches. One number
// serves all trees: a change anywhere makes every rectangle without its own canvas search again
// when next asked.
uint64_t s_TreeVersion = 1; // goes up when any rectangle may have come to another canvas

} // namespace

Rectangle* Rectangle::of(const Object& object)
{
    return as<Rectangle>(object.placer());
}

Rectangle& Rectangle::require(const Object& object)
{
    Rectangle* rectangle = of(object);
    if (!rectangle)
        throw Error(ErrorKind::InvalidState, path(&object) + " has no rectangle any more");
    return *rectangle;
}

Rectangle& createElement(std::string_view name, Object& parent)
{
    return create(name, &parent).add<Rectangle>();
}

void Rectangle::attached()
{
    // This is what makes of() find the rectangle.
    object().setPlacer(this);
}

void Rectangle::destroyed()
{
    // Another placer may have taken over meanwhile; that one must stay.
    if (object().placer() == this && !object().isDying())
        object().setPlacer(nullptr);
    ++s_TreeVersion;
}

void Rectangle::enabled()
{
    resizedBySetter();
}

void Rectangle::disabled()
{
    resizedBySetter();
}

Rectangle* Rectangle::parent() const
{
    const Object* above = object().parent();
    return above ? of(*above) : nullptr;
}

Canvas* Rectangle::canvas() const
{
    if (m_ownCanvas)
        return m_ownCanvas;
    if (m_treeVersion != s_TreeVersion) {
        m_treeVersion = s_TreeVersion;
        m_canvas = nullptr;
        // Stops at the nearest rectangle above and takes its answer, which that one remembers too.
        // Objects without a rectangle are passed over, and finding no canvas is remembered just
        // the same.
        for (const Object* above = object().parent(); above && !m_canvas; above = above->parent())
            if (const Rectangle* rectangle = of(*above)) {
                m_canvas = rectangle->canvas();
                break;
            }
    }
    return m_canvas;
}

// --- changes

void Rectangle::moved()
{
    if (m_ownCanvas) // its picture is drawn with another matrix, that is all
        return;
    if (!object().isActive()) // it tells once it can be seen
        return;
    if (Canvas* canvas = this->canvas())
        canvas->pictureChanged();
}

void Rectangle::treeChanged()
{
    // Must come first, or canvas() below would still answer with the canvas from before the
    // change.
    ++s_TreeVersion;
    if (Canvas* canvas = this->canvas())
        canvas->sizesChanged();
    // For an element with its own canvas, canvas() is that one, so the canvas around it has to be
    // told separately.
    if (const Rectangle* above = parent())
        if (Canvas* canvas = above->canvas())
            canvas->pictureChanged();
    if (Canvases* canvases = Canvases::currentOrNone())
        canvases->layoutLater(*this);
}

void Rectangle::resizedBySetter()
{
    object().placementChanged();
    if (Canvas* canvas = this->canvas())
        canvas->sizesChanged();
    if (Canvases* canvases = Canvases::currentOrNone())
        canvases->layoutLater(*this);
}

void Rectangle::setAnchors(Vec2 min, Vec2 max)
{
    if (m_anchorMin == min && m_anchorMax == max)
        return;
    // As the offsets stay, the size may change: offsets of -50 and 50 give 100 with both anchors
    // at 0.5, but 500 in a parent of 400 with anchors at 0 and 1.
    m_anchorMin = min;
    m_anchorMax = max;
    resizedBySetter();
}

void Rectangle::setPivot(Vec2 pivot)
{
    if (m_pivot == pivot)
        return;
    // Corner and size don't depend on the pivot, so no layout is needed. What position() answers
    // does change: with offsets -50 and 50, from 0 at pivot 0.5 to -50 at pivot 0.
    m_pivot = pivot;
    object().placementChanged();
}

void Rectangle::setOffsets(Vec2 min, Vec2 max)
{
    if (m_offsetMin == min && m_offsetMax == max)
        return;
    // A shift alone needs no new layout.
    const bool keepsSize = max - min == m_offsetMax - m_offsetMin;
    m_offsetMin = min;
    m_offsetMax = max;
    if (keepsSize)
        object().placementChanged();
    else
        resizedBySetter();
}

void Rectangle::setPosition(Vec2 position)
{
    constexpr float Unseen = 0.001f; // who puts it there in each frame never gets nearer: the offsets round
    const Vec2 way = position - this->position();
    if (glm::all(glm::lessThan(glm::abs(way), Vec2(Unseen))))
        return;
    m_offsetMin += way;
    m_offsetMax += way;
    object().placementChanged();
}

void Rectangle::setSize(Vec2 size)
{
    const Vec2 growth = size - this->size();
    // The pivot decides how growth is shared out: from 100 to 140 with a pivot of 0.25, the left
    // side moves out by 10 and the right by 30, so the pivot's point stays.
    setOffsets(m_offsetMin - growth * m_pivot, m_offsetMax + growth * (Vec2(1) - m_pivot));
}

void Rectangle::setSize(Axis axis, float size)
{
    Vec2 whole = this->size();
    whole[static_cast<int>(axis)] = size;
    setSize(whole);
}

void Rectangle::placeInParent(Axis axis, float from, float size)
{
    const int i = static_cast<int>(axis);
    const float room = parentSize()[i];
    Vec2 min = m_offsetMin, max = m_offsetMax;
    // Takes off what the anchors add. In a parent of 400 with anchors at 0.5, from 20 with size
    // 100 gives offsets of -180 and -80.
    min[i] = from - m_anchorMin[i] * room;
    max[i] = from + size - m_anchorMax[i] * room;
    setOffsets(min, max);
}

void Rectangle::place(const RectanglePlace& place)
{
    if (place.anchors) {
        const Vec2 min(place.anchors->x, place.anchors->y), max(place.anchors->z, place.anchors->w);
        const Vec2 size = m_offsetMax - m_offsetMin;
        Vec2 low, high;
        for (int axis = 0; axis < 2; ++axis) {
            const bool hadSize = m_anchorMin[axis] == m_anchorMax[axis];
            // A stretched axis fills the span between its anchors exactly. One at a single point
            // keeps its size, or gets 100 if it was stretched before and its offsets held no size.
            const float length = min[axis] != max[axis] ? 0 : hadSize ? size[axis] : 100;
            low[axis] = -length * m_pivot[axis];
            high[axis] = low[axis] + length;
        }
        setAnchors(min, max);
        setOffsets(low, high);
    }
    // Read before setPivot(), as position() depends on the pivot. With offsets -50 and 50, a pivot
    // going from 0.5 to 0 and a size of 100 given, the offsets become 0 and 100. With neither size
    // nor position given they stay.
    const Vec2 position = place.position.value_or(this->position()); // the new pivot comes to the same point
    if (place.pivot)
        setPivot(*place.pivot);
    // Offsets win over size and position if a template gives both.
    if (place.offsets) {
        setOffsets({place.offsets->x, place.offsets->y}, {place.offsets->z, place.offsets->w});
    } else if (place.size || place.position) {
        // In a template the parent's size may still be unknown: an anchored side has its size from the
        // offsets alone.
        const Vec2 size = place.size.value_or(m_offsetMax - m_offsetMin);
        const Vec2 corner = position - size * m_pivot;
        setOffsets(corner, corner + size);
    }
}

void Rectangle::stretch()
{
    setAnchors(Vec2(0), Vec2(1));
    setOffsets(Vec2(0), Vec2(0));
}

void Rectangle::setSunk(Vec2 offset)
{
    if (m_sunk == offset)
        return;
    m_sunk = offset;
    if (Canvas* canvas = this->canvas())
        canvas->pictureChanged();
}

// --- answers

Vec2 Rectangle::parentSize() const
{
    const Rectangle* above = parent();
    return above ? above->size() : Vec2(0);
}

Vec2 Rectangle::size() const
{
    const Vec2 share = m_anchorMax - m_anchorMin;
    const Vec2 own = m_offsetMax - m_offsetMin;
    // Equal anchors need no parent, which also ends the climb through stretched ancestors. In a
    // parent of 400, anchors at 0.25 and 0.75 with offsets 10 and -10 give 180.
    return share == Vec2(0) ? own : parentSize() * share + own;
}

Rect Rectangle::area() const
{
    const Vec2 size = this->size(), corner = -m_pivot * size;
    return {corner.x, corner.y, size.x, size.y};
}

Rect Rectangle::areaInParent() const
{
    const Vec2 room = parentSize(), size = this->size();
    const Vec2 corner = room * m_anchorMin + m_offsetMin;
    return {corner.x, corner.y, size.x, size.y};
}

Vec3 Rectangle::localPosition() const
{
    const Rectangle* above = parent();
    const Vec2 room = above ? above->size() : Vec2(0);
    // The parent's bottom left corner, seen from the parent's pivot. In a parent 400 wide with
    // pivot 0.5, this is -200; anchors at 0.5 add 200, and offsets 0 and 100 with pivot 0.5 add
    // 50, so x is 50.
    const Vec2 origin = above ? -above->m_pivot * room : Vec2(0);
    const Vec2 size = room * (m_anchorMax - m_anchorMin) + m_offsetMax - m_offsetMin;
    return {origin + room * m_anchorMin + m_offsetMin + size * m_pivot, m_depth};
}

void Rectangle::setLocalPosition(Vec3 position)
{
    // Moves both offsets alike, so the size stays. Unlike setPosition(), it doesn't call
    // placementChanged() itself.
    const Vec2 way = Vec2(position) - Vec2(localPosition());
    m_offsetMin += way;
    m_offsetMax += way;
    m_depth = position.z;
}

std::array<Vec3, 4> Rectangle::corners() const
{
    const Rect area = this->area();
    const auto at = [this](float x, float y) { return object().toWorld({x, y, 0}); };
    return {
        at(area.x, area.y), at(area.x, area.top()), at(area.right(), area.top()), at(area.right(), area.y)};
}

std::optional<Vec2> Rectangle::toLocal(Vec2 screenPoint, const Camera* camera) const
{
    // The result has the pivot at 0, so it can be compared with area() directly.
    return meetPlane(screenRay(screenPoint, camera), object().worldMatrix());
}

} // namespace eng
