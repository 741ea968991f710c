/*
 * Moves a content rectangle behind a viewport and keeps it within bounds. Drags, the wheel and the
 * glides work out a position and hand it to moveContent; wayBack says how far that lies outside.
 * lateUpdate closes the frame: keepPlace first corrects the place after a change of size, then the
 * speed is measured or the glide advanced, and at last the place is remembered for the next frame
 * and told to listeners. The bar keeps no position but reads the view's each frame and writes
 * drags back to it.
 */
#include "engine/ui/ScrollView.h"

#include "engine/base/RectOverlap.h"
#include "engine/tasks/Time.h"
#include "engine/text/ReadingDirection.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/LayoutGroups.h"
#include "engine/ui/Recorder.h"

namespace eng {

namespace {

/// A list, not a map, in a language that is read from the right.
bool beginsAtRight(const Rectangle& content)
{
    return readsFromRight() && content.object().get<LayoutGroup>();
}

} // namespace

void ScrollView::created()
{
    viewport().object().getOrAdd<ClipArea>();
    beginAtContent();
}

// A size of 0 makes the next frame a fresh start for keepPlace, which then compares no sizes but
// checks the reading direction again.
void ScrollView::disabled()
{
    m_isDragged = false;
    m_lastSize = Vec2(0);
    stop();
}

Rectangle& ScrollView::viewport() const
{
    Rectangle* viewport = m_viewport.get();
    return viewport ? *viewport : Rectangle::require(object());
}

void ScrollView::setContent(Rectangle* content)
{
    m_content = content;
    beginAtContent();
}

void ScrollView::beginAtContent()
{
    m_isDragged = false;
    stop();
    if (!m_content)
        return;
    m_content->object().getOrAdd<Canvas>();
    m_lastPosition = m_content->position();
}

void ScrollView::setAxes(bool horizontal, bool vertical)
{
    m_isHorizontal = horizontal;
    m_isVertical = vertical;
}

void ScrollView::setVelocity(Vec2 velocity)
{
    m_glides[0].speed = velocity.x;
    m_glides[1].speed = velocity.y;
}

Glide::Rules ScrollView::rules() const
{
    Glide::Rules rules;
    rules.bounds = m_bounds;
    rules.hasInertia = m_hasInertia;
    rules.slowing = m_slowing;
    return rules;
}

// --- where the content lies

Rect ScrollView::contentArea() const
{
    const Rectangle &content = *m_content, &view = viewport();
    const Mat4 toView = glm::inverse(view.object().worldMatrix()) * content.object().worldMatrix();
    Rect area = boundsOf(content.area(), toView);
    // Room that the content leaves free is added to its area by pivot, so the bounds hold it in
    // one place: a content 100 high with pivot y 1 in a view of 400 gets 300 added below and so
    // rests at the top.
    const Vec2 spare = glm::max(view.size() - area.size(), Vec2(0));
    Vec2 pivot = content.pivot();
    if (beginsAtRight(content))
        pivot.x = 1 - pivot.x;
    return {
        area.x - spare.x * pivot.x, area.y - spare.y * pivot.y, area.width + spare.x, area.height + spare.y};
}

Vec2 ScrollView::wayBack(Vec2 movement) const
{
    if (m_bounds == ScrollBounds::Free)
        return Vec2(0);
    const Rect area = contentArea(), view = viewport().area();
    Vec2 back(0);
    for (int axis = 0; axis < 2; ++axis) {
        // The gaps at the two ends, which can't both be open, as the area is at least as large as
        // the view. In a view from 0 to 400, a content of 1000 that begins at 20 goes back by -20;
        // if it begins at -650, high is -50 and it goes back by 50.
        const float low = (axis == 0 ? area.x - view.x : area.y - view.y) + movement[axis];
        const float high = low + area.size()[axis] - view.size()[axis];
        if (moves(axis))
            back[axis] = low > 0.01f ? -low : high < -0.01f ? -high : 0;
    }
    return back;
}

Vec2 ScrollView::normalisedPosition() const
{
    if (!m_content.exists())
        return Vec2(0);
    const Rect area = contentArea(), view = viewport().area();
    const Vec2 hidden = area.size() - view.size(), before(view.x - area.x, view.y - area.y);
    const auto share = [&](int axis) {
        if (hidden[axis] < 0.01f)
            return axis == 0 ? 0.f : 1.f; // all is seen: the beginning
        return before[axis] / hidden[axis];
    };
    return {share(0), share(1)};
}

void ScrollView::setNormalisedPosition(Vec2 position)
{
    setNormalisedPosition(Axis::Horizontal, position.x);
    setNormalisedPosition(Axis::Vertical, position.y);
}

void ScrollView::setNormalisedPosition(Axis axis, float position)
{
    if (!m_content.exists())
        return;
    const int i = static_cast<int>(axis);
    const Rect area = contentArea(), view = viewport().area();
    const float hidden = area.size()[i] - view.size()[i];
    if (hidden < 0.01f)
        return;
    m_glides[i].speed = 0;
    const float before = i == 0 ? view.x - area.x : view.y - area.y;
    Vec2 place = m_content->position();
    // With 600 hidden and all of it before the view, a position of 0.5 moves the content by 600 -
    // 300 = 300.
    place[i] += before - position * hidden;
    moveContent(place);
}

Vec2 ScrollView::positionCentredOn(const Rectangle& element) const
{
    Vec2 position = normalisedPosition();
    const Rectangle& view = viewport();
    const Mat4 toView = glm::inverse(view.object().worldMatrix()) * element.object().worldMatrix();
    const Rect place = boundsOf(element.area(), toView), seen = view.area();
    const Vec2 hidden = contentArea().size() - seen.size();
    // From the view's middle to the element's: 150 below with 600 hidden lowers a position of 1 to
    // 0.75.
    const Vec2 way = Vec2(place.x, place.y) + place.size() / 2.f - Vec2(seen.x, seen.y) - seen.size() / 2.f;
    for (int axis = 0; axis < 2; ++axis)
        if (hidden[axis] > 0.01f)
            position[axis] = std::clamp(position[axis] + way[axis] / hidden[axis], 0.f, 1.f);
    return position;
}

Vec2 ScrollView::visibleShare() const
{
    if (!m_content.exists())
        return Vec2(1);
    return viewport().size() / glm::max(contentArea().size(), Vec2(0.01f));
}

bool ScrollView::isVisible(const Rectangle& element) const
{
    const Rectangle& view = viewport();
    const Mat4 toView = glm::inverse(view.object().worldMatrix()) * element.object().worldMatrix();
    const Rect seen = overlap(view.area(), boundsOf(element.area(), toView));
    return seen.width > 0 && seen.height > 0;
}

// --- moving

void ScrollView::moveContent(Vec2 position)
{
    if (m_content.exists())
        m_content->setPosition(position);
}

void ScrollView::dragPossible(PointerData& pointer)
{
    constexpr float Fast = 300; // canvas units a second: who taps then means to stop it, not what glides past
    // Has to come before stop, which sets the velocity to 0.
    if (glm::length(velocity()) > Fast)
        pointer.isClickPossible = false;
    stop();
}

void ScrollView::dragBegan(PointerData& pointer)
{
    // From the last event on: so the content doesn't jump by what counted as trembling.
    const auto grip = viewport().toLocal(pointer.position - pointer.movement, pointer.pressCamera);
    if (pointer.button != 0 || !grip || !m_content.exists())
        return;
    m_isDragged = true;
    m_finger = pointer.id;
    m_grip = *grip;
    m_gripPosition = m_lastPosition = m_content->position();
}

void ScrollView::dragged(PointerData& pointer)
{
    const auto finger = viewport().toLocal(pointer.position, pointer.pressCamera);
    if (!m_isDragged || pointer.id != m_finger || !finger || !m_content.exists())
        return;
    const Vec2 present = m_content->position();
    Vec2 position = m_gripPosition + *finger - m_grip;
    for (int axis = 0; axis < 2; ++axis)
        if (!moves(axis))
            position[axis] = present[axis];
    // wayBack measures from where the content lies now, so it gets the way still to go, not the
    // new position.
    const Vec2 back = wayBack(position - present), view = viewport().size();
    position += back;
    if (m_bounds == ScrollBounds::Elastic)
        position -= Vec2(Glide::stretch(back.x, view.x), Glide::stretch(back.y, view.y));
    moveContent(position);
}

void ScrollView::dragEnded(PointerData& pointer)
{
    m_isDragged &= pointer.id != m_finger;
}

void ScrollView::scrolled(PointerData& pointer)
{
    if (!m_content.exists())
        return;
    stop();
    Vec2 way = -pointer.scroll * m_wheelStep;
    // A view that only goes sideways takes an upright wheel too: with a step of 120, a scroll of
    // -1 in y gives 120 upwards, which becomes 120 to the left and shows what lies to the right.
    if (m_isHorizontal && !m_isVertical && way.x == 0)
        way = {-way.y, 0};
    way = {m_isHorizontal ? way.x : 0, m_isVertical ? way.y : 0};
    // Even elastic bounds aren't passed by the wheel.
    moveContent(m_content->position() + way + wayBack(way));
}

Vec2 ScrollView::middleInContent() const
{
    const Vec3 middle = viewport().object().toWorld(Vec3(viewport().area().centre(), 0));
    return Vec2(m_content->object().toLocal(middle));
}

/// What was in the middle comes back there; who saw one of the ends goes on seeing it.
void ScrollView::keepPlace()
{
    const Vec2 size = viewport().size();
    const bool wasMoved = m_content->position() != m_lastPosition; // by somebody who knows the new size
    const bool isMirrored = m_isHorizontal && beginsAtRight(*m_content);
    // Happens only while no size is known, as after the view was switched on. The exchange stands
    // before wasMoved, so the direction is remembered even if the content was moved; if it wasn't,
    // a list at its left end, 0, goes to its right end, 1.
    if (m_lastSize == Vec2(0) && std::exchange(m_isMirrored, isMirrored) != isMirrored && !wasMoved)
        setNormalisedPosition(Axis::Horizontal, 1 - normalisedPosition().x);
    if (m_lastSize != Vec2(0) && size != m_lastSize && !wasMoved) {
        // If the middle showed content y -300 and now shows -350, the content moves by -50 times
        // its scale, which brings -300 back.
        const Vec2 way = (middleInContent() - m_lastMiddle) * Vec2(m_content->object().localScale());
        for (int axis = 0; axis < 2; ++axis) {
            const float share = m_lastShare[axis];
            if (!moves(axis))
                continue;
            // An end is set again as it was, since keeping the middle in a smaller view would hide
            // it.
            if (share < 0.001f || share > 0.999f) {
                setNormalisedPosition(static_cast<Axis>(axis), share);
                continue;
            }
            Vec2 place = m_content->position();
            place[axis] += way[axis];
            moveContent(place);
        }
        moveContent(m_content->position() + wayBack(Vec2(0)));
    }
    m_lastSize = size;
}

void ScrollView::lateUpdate()
{
    const float seconds = realFrameTime();
    if (!m_content.exists() || seconds <= 0)
        return;
    keepPlace();
    Vec2 position = m_content->position();
    if (m_isDragged) {
        for (int axis = 0; axis < 2; ++axis)
            m_glides[axis].follow(position[axis] - m_lastPosition[axis], seconds);
    } else {
        const Vec2 back = wayBack(Vec2(0));
        const Vec2 before = position;
        for (int axis = 0; axis < 2; ++axis)
            position[axis] += m_glides[axis].advance(back[axis], seconds, rules());
        // The step isn't made yet, so wayBack gets it as movement; this cuts off what would pass
        // the bounds in this frame.
        if (m_bounds == ScrollBounds::Clamped)
            position += wayBack(position - before);
        if (position != before)
            moveContent(position);
    }
    if (!m_content.exists())
        return;
    m_lastPosition = m_content->position();
    const Vec2 share = normalisedPosition();
    // An axis that fits remembers the pivot instead of a share, so a list with pivot y 1 that no
    // longer fits into a shrinking view stays at its top.
    m_lastShare = glm::mix(share, m_content->pivot(), glm::greaterThan(visibleShare(), Vec2(0.999f)));
    m_lastMiddle = middleInContent();
    if (moved.hasListeners()
        && glm::any(glm::greaterThan(glm::abs(share - m_toldPosition), Vec2(0.00001f)))) {
        m_toldPosition = share;
        moved.tell(share);
    }
}

// --- bars

void ScrollBar::setParts(ScrollView& view, Rectangle& handle)
{
    m_view = &view;
    m_handle = &handle;
}

// A view of 400 on a content of 1000 gives 0.4; on 10000 the 0.04 is raised to m_smallest. Callers
// have to check m_view first.
float ScrollBar::handleShare() const
{
    return std::clamp(m_view->visibleShare()[m_isVertical ? 1 : 0], m_smallest, 1.f);
}

void ScrollBar::lateUpdate()
{
    if (!m_view.exists() || !m_handle.exists())
        return;
    constexpr float AllButRounding = 0.99f;
    const int axis = m_isVertical ? 1 : 0;
    const float share = handleShare();
    m_handle->object().setActive(share < AllButRounding);
    // The handle's low end has only the rest of the bar to move in: with share 0.4, position 1
    // puts the handle from 0.6 to 1. The clamp keeps it in the bar while the content is pulled
    // past its bounds.
    const float from = std::clamp(m_view->normalisedPosition()[axis], 0.f, 1.f) * (1 - share);
    Vec2 low(0), high(1);
    low[axis] = from;
    high[axis] = from + share;
    m_handle->setAnchors(low, high);
}

void ScrollBar::dragged(PointerData& pointer)
{
    if (!m_view.exists())
        return;
    const int axis = m_isVertical ? 1 : 0;
    const Rectangle& bar = Rectangle::require(object());
    const auto now = bar.toLocal(pointer.position, pointer.pressCamera);
    const auto before = bar.toLocal(pointer.position - pointer.movement, pointer.pressCamera);
    // On a bar of 500 with share 0.4 the handle has 300 to move in, so 30 of the finger change the
    // position by 0.1. With nothing hidden the room is 0, and the return below avoids dividing by
    // it.
    const float room = bar.size()[axis] * (1 - handleShare());
    if (!now || !before || room <= 0)
        return;
    const float position = m_view->normalisedPosition()[axis] + ((*now)[axis] - (*before)[axis]) / room;
    m_view->setNormalisedPosition(
        m_isVertical ? Axis::Vertical : Axis::Horizontal, std::clamp(position, 0.f, 1.f));
}

} // namespace eng
