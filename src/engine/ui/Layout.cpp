/*
 * Sizes and places rectangles through the controllers on their objects. A change climbs from its
 * rectangle to the outermost one it affects, which waits in a queue until `layoutWaiting`. Each
 * waiting tree is then walked from the top down, first for widths and then for heights, and
 * controllers use `measure` to ask what an object's components want. Changes reported during a
 * walk are ignored.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"

namespace eng {

namespace {

int index(Axis axis)
{
    return static_cast<int>(axis);
}

} // namespace

LayoutSize measure(const Object& object, Axis axis)
{
    LayoutSize whole;
    int priorities[3] = {};
    // For each of the three values the highest priority wins, and among equals the larger value.
    // Preferred 50 at priority 0 against 30 at priority 1 gives 30. A negative value means no
    // opinion and never replaces anything.
    const auto take = [](float& present, int& presentPriority, float value, int priority) {
        if (value < 0
            || (present >= 0
                && (priority < presentPriority || (priority == presentPriority && value < present))))
            return;
        present = value;
        presentPriority = priority;
    };
    for (const Component* component : object.components()) {
        // Disabled components have no say in the size.
        const auto* measured = component->isRunning() ? as<const Measured>(component) : nullptr;
        if (!measured)
            continue;
        const LayoutSize size = measured->measure(axis);
        const int priority = measured->layoutPriority();
        take(whole.minimum, priorities[0], size.minimum, priority);
        take(whole.preferred, priorities[1], size.preferred, priority);
        take(whole.flexible, priorities[2], size.flexible, priority);
    }
    whole.minimum = std::max(whole.minimum, 0.f);
    // What is preferred is never less than the minimum, even if they come from different
    // components.
    whole.preferred = std::max(whole.preferred, whole.minimum);
    whole.flexible = std::max(whole.flexible, 0.f);
    return whole;
}

// --- controllers

void LayoutController::attached()
{
    // `layoutLater` climbs by this count, so each controller must add itself once here and take
    // itself off in `destroyed`.
    ++object().getOrAdd<Rectangle>().m_layoutControllers;
}

void LayoutController::destroyed()
{
    if (Rectangle* rectangle = Rectangle::of(object()))
        --rectangle->m_layoutControllers;
}

void LayoutController::changed()
{
    if (Rectangle* rectangle = Rectangle::of(object()))
        if (Canvases* canvases = Canvases::currentOrNone())
            canvases->layoutLater(*rectangle);
}

void FitContent::setKinds(FitKind width, FitKind height)
{
    m_width = width;
    m_height = height;
    changed();
}

void FitContent::layout(Axis axis, bool isPlaced)
{
    // If the parent's controller has placed this rectangle, its size is already decided, and
    // setting it here would undo that.
    if (kind(axis) == FitKind::Own || isPlaced)
        return;
    const LayoutSize size = measure(object(), axis);
    rectangle().setSize(axis, limited(axis, kind(axis) == FitKind::Minimum ? size.minimum : size.preferred));
}

float FitContent::limited(Axis axis, float length) const
{
    const float most = m_most[static_cast<int>(axis)];
    // A limit of 0 or less means none.
    return most > 0 ? std::min(length, most) : length;
}

void FitAspect::set(AspectKind kind, float ratio)
{
    m_kind = kind;
    m_ratio = ratio;
    changed();
}

float FitAspect::ratio() const
{
    // A ratio that was set goes before that of the sprite. Without either the answer is 0, and
    // `layout` leaves the rectangle alone.
    if (m_ratio > 0)
        return m_ratio;
    const Image* image = object().get<Image>();
    const Sprite* sprite = image ? image->shownSprite() : nullptr;
    return sprite && sprite->size.y > 0 ? sprite->size.x / sprite->size.y : 0;
}

void FitAspect::layout(Axis axis, bool)
{
    const float ratio = this->ratio();
    if (ratio <= 0)
        return;
    Rectangle& rectangle = this->rectangle();
    if (m_kind == AspectKind::HeightFollows || m_kind == AspectKind::WidthFollows) {
        // The height follows in the vertical pass, when the width is settled. A width that follows
        // is set in the horizontal pass, from the height as it stands then.
        if (m_kind == AspectKind::HeightFollows && axis == Axis::Vertical)
            rectangle.setSize(axis, rectangle.size().x / ratio);
        else if (m_kind == AspectKind::WidthFollows && axis == Axis::Horizontal)
            rectangle.setSize(axis, rectangle.size().y * ratio);
        return;
    }
    const Rectangle* parent = rectangle.parent();
    if (!parent)
        return;
    const Vec2 room = parent->size();
    // With ratio 2 in a room of 100 by 100, the width limits a rectangle that fits: 100 by 50. For
    // the remaining kind the comparison turns round and gives 200 by 100, which covers the room
    // and starts at -50.
    const bool isLimitedByWidth = (room.x / ratio < room.y) == (m_kind == AspectKind::FitsIntoParent);
    const Vec2 size = isLimitedByWidth ? Vec2(room.x, room.x / ratio) : Vec2(room.y * ratio, room.y);
    rectangle.placeInParent(axis, (room[index(axis)] - size[index(axis)]) / 2, size[index(axis)]);
}

// --- elements

void LayoutElement::changed()
{
    if (Rectangle* rectangle = Rectangle::of(object()))
        if (Canvases* canvases = Canvases::currentOrNone())
            canvases->layoutLater(*rectangle);
}

void LayoutElement::setMinimum(Vec2 size)
{
    m_minimum = size;
    changed();
}

void LayoutElement::setPreferred(Vec2 size)
{
    m_preferred = size;
    changed();
}

void LayoutElement::setFlexible(Vec2 shares)
{
    m_flexible = shares;
    changed();
}

void LayoutElement::setLeftOut(bool isLeftOut)
{
    m_isLeftOut = isLeftOut;
    changed();
}

LayoutSize LayoutElement::measure(Axis axis) const
{
    // These values compete by priority in the free `measure` with those of the object's other
    // components.
    return {m_minimum[index(axis)], m_preferred[index(axis)], m_flexible[index(axis)]};
}

// --- the passes

void Canvases::layoutLater(Rectangle& changed)
{
    // Controllers set sizes during a walk, and reports of those changes would queue the same trees
    // again.
    if (m_isLayingOut)
        return;
    Rectangle* first = nullptr; // the outermost whose layout depends on the change
    for (Rectangle* rectangle = &changed; rectangle; rectangle = rectangle->parent()) {
        // The changed rectangle may lack a controller, as a label in a list does, but the climb
        // ends at the first ancestor without one.
        if (rectangle->m_layoutControllers > 0)
            first = rectangle;
        else if (rectangle != &changed)
            break;
    }
    // The flag keeps a rectangle from entering the queue twice, however many changes it gets
    // before the next pass.
    if (!first || std::exchange(first->m_waitsForLayout, true))
        return;
    // A key rather than a pointer, because the rectangle may be destroyed while it waits; the
    // lookup then finds nothing.
    m_waiting.push_back(Slots::innerKeyOf(*first));
}

void Canvases::layoutWaiting()
{
    for (size_t i = 0; i < m_waiting.size(); ++i) {
        auto* rectangle = as<Rectangle>(Slots::thing(m_waiting[i]));
        if (!rectangle)
            continue;
        rectangle->m_waitsForLayout = false;
        layout(*rectangle);
    }
    m_waiting.clear();
}

void Canvases::layout(Rectangle& rectangle)
{
    m_isLayingOut = true;
    // Widths are finished for the whole tree before any height, since wrapped text needs its width
    // to know its height.
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical})
        layout(rectangle.object(), axis, false);
    m_isLayingOut = false;
}

void Canvases::layout(Object& object, Axis axis, bool isPlaced)
{
    if (!object.isActive() || object.isDying())
        return;
    bool placesChildren = false;
    // Controllers that place children divide up the object's size, so those that set that size
    // have to run before them.
    for (const bool places : {false, true}) // its own size comes first
        for (Component* component : object.components()) {
            auto* controller = component->isRunning() ? as<LayoutController>(component) : nullptr;
            if (!controller || controller->placesChildren() != places)
                continue;
            guard(controller, [&] { controller->layout(axis, isPlaced); });
            placesChildren |= places;
        }
    // Parents come before children, and each child learns whether a controller here has already
    // placed it.
    for (Object* child : object.children())
        layout(*child, axis, placesChildren);
}

void Canvases::layoutNow(Rectangle* rectangle)
{
    // Without a rectangle the whole queue is worked off. A given one is laid out at once but keeps
    // its place in the queue if it has one.
    if (!rectangle)
        return layoutWaiting();
    layout(*rectangle);
}

} // namespace eng
