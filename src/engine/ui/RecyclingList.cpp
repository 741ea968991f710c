/*
 * Scrolls through a long row of entries with a small pool of cells that are reused as they leave
 * the view. The position, counted in entries, is what everything works on: fingers, the wheel and
 * callers set it at once or start a movement that lateUpdate carries on frame by frame, and place
 * then puts the cells where the position wants them. m_movement says what leads the position at
 * the moment. The pool is made on the first refresh, so a cell has to be set before that.
 */
#include "engine/ui/RecyclingList.h"

#include "engine/base/Error.h"
#include "engine/motion/Ease.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Canvas.h"

namespace eng {

namespace {

constexpr float SnapPoint = 0.5f;

// The remainder of a negative index is negative in C++, so count is added and the remainder taken
// again: -1 with 6 cells gives -1, then 5. count must be above 0.
int wrap(int index, int count)
{
    return (index % count + count) % count;
}

} // namespace

void RecyclingList::created()
{
    object().getOrAdd<Canvas>(); // its cells change with every move; what lies around it doesn't
    if (m_cell.exists())
        setCell(*m_cell);
}

void RecyclingList::setCell(RecyclingCell& cell)
{
    m_cell = &cell;
    cell.object().setActive(false);
}

void RecyclingList::disabled()
{
    m_movement = Movement::None;
    m_glide.speed = 0;
}

// --- cells

void RecyclingList::makeCells()
{
    if (!m_cells.empty())
        return;
    if (!m_cell.exists() || !(m_interval > 0))
        throw Error(ErrorKind::InvalidState, path(this) + " needs a cell and an interval above 0");
    // At 0.2 there is room for 5 intervals, and 6 entries show at once when one lies at each end.
    // The 0.001 keeps a quotient just under a whole number from losing a cell.
    const int needed = cut<int>(std::floor(1 / m_interval + 0.001f)) + 1;
    Object& pattern = m_cell->object();
    for (int i = 0; i < needed; ++i) {
        auto* cell
            = copy(pattern, pattern.parent(), KeepPlace::Local, CopyStart::SwitchedOff).get<RecyclingCell>();
        cell->m_list = this;
        m_cells.push_back(cell);
    }
}

void RecyclingList::setCount(int count)
{
    m_count = count;
    refresh();
}

void RecyclingList::refresh()
{
    makeCells();
    place(m_position, Cells::Refreshed);
}

void RecyclingList::place(float position, Cells cells)
{
    m_position = position;
    const int poolSize = static_cast<int>(m_cells.size());
    // The first index whose place isn't before the view: at position 10 and interval 0.2 it's the
    // ceiling of 7.499, so 8, which lies at 0.1. The 0.001 still takes in an entry that rounding
    // puts just outside.
    const int first = cut<int>(std::ceil(position - SnapPoint / m_interval - 0.001f));
    for (int index = first; index < first + poolSize; ++index) {
        // Indexes in a row fall on different cells, and an entry keeps its cell while it stays in
        // the window: of 6 cells, entry 8 has cell 2 wherever it stands.
        RecyclingCell* cell = m_cells[static_cast<size_t>(wrap(index, poolSize))].get();
        if (!cell)
            continue;
        const float place = SnapPoint + (static_cast<float>(index) - position) * m_interval;
        const bool isSeen = index >= 0 && index < m_count && place <= 1.001f;
        // Has to be asked before setActive below, which changes what isOn answers. A cell that was
        // off shows its entry anew even if the number is the same.
        const bool isNew = cells == Cells::Refreshed || cell->m_entry != index || !cell->object().isOn();
        cell->object().setActive(isSeen);
        if (!isSeen)
            continue;
        cell->m_entry = index;
        if (isNew)
            guard(cell, [&] { cell->showEntry(index); });
        guard(cell, [&] { cell->moveTo(std::clamp(place, 0.f, 1.f)); });
    }
}

// --- movements

void RecyclingList::moveBy(Movement movement)
{
    const bool starts = m_movement == Movement::None;
    m_movement = movement;
    if (starts)
        started.tell();
}

void RecyclingList::rest()
{
    m_glide.speed = 0;
    // The movement is None before the notice goes out, so listeners find the list at rest, and a
    // second call tells nothing.
    if (std::exchange(m_movement, Movement::None) != Movement::None)
        rested.tell();
}

void RecyclingList::select(int index)
{
    m_selected = index;
    selectedChanged.tell(index);
}

void RecyclingList::setPosition(float position)
{
    rest();
    place(position, Cells::Moved);
    moved.tell(position);
}

void RecyclingList::jump(int index)
{
    rest();
    const int target = clamped(index);
    select(target);
    place(static_cast<float>(target), Cells::Moved);
    moved.tell(m_position);
}

void RecyclingList::scrollTo(int index, float seconds)
{
    const int target = clamped(index);
    if (seconds <= 0 || m_position == static_cast<float>(target)) // its entries take no taps while it moves
        return jump(index);
    m_glide.speed = 0;
    m_from = m_position;
    m_to = static_cast<float>(target);
    m_time = 0;
    m_seconds = seconds;
    // Set before the selection is told, so that isLed is already true for its listeners.
    moveBy(Movement::Scrolling);
    select(target);
}

void RecyclingList::snap()
{
    if (m_snaps && m_count > 0)
        scrollTo(nearestInt(static_cast<double>(m_position)), m_snapSeconds);
    else
        rest();
}

// Goes from entry to entry, since gaps can differ in length. With a gap of 2 after entry 0 and 1
// after entry 1, a way of 3 from position 0 uses up 2 to reach entry 1 and ends at 2. Lengths have
// to be above 0, as the rest is divided by them.
float RecyclingList::walk(float position, float way) const
{
    for (;;) {
        const Step step = stepFrom(position, way);
        const float toEnd = (static_cast<float>(step.end) - position) * step.length;
        if (std::abs(way) <= std::abs(toEnd))
            return position + way / step.length;
        position = static_cast<float>(step.end);
        way -= toEnd;
    }
}

// A gap has the length of its lower entry, whichever way it's crossed: from 3.4 both ways ask
// stepAfter for entry 3, from 3 the way back asks for entry 2. Beyond the ends it's asked for
// entries such as -1.
RecyclingList::Step RecyclingList::stepFrom(float position, float direction) const
{
    if (direction > 0) {
        const int here = cut<int>(std::floor(position));
        return {here + 1, stepAfter(here)};
    }
    const int before = cut<int>(std::ceil(position)) - 1;
    return {before, stepAfter(before)};
}

float RecyclingList::wayBack(float position) const
{
    if (m_bounds == ScrollBounds::Free)
        return 0;
    return std::clamp(position, 0.f, static_cast<float>(std::max(0, m_count - 1))) - position;
}

void RecyclingList::lateUpdate()
{
    const float seconds = realFrameTime();
    if (seconds <= 0 || m_movement == Movement::None || m_movement == Movement::Held)
        return;
    if (m_movement == Movement::Dragged) {
        m_glide.follow(m_position - m_lastPosition, seconds);
        m_lastPosition = m_position;
        return;
    }
    // A gap longer than one interval isn't glided through: 0.3 entries a second over a length of 2
    // make 0.6 intervals a second, and with a snap speed of 0.5 the list is led to the gap's end.
    if (const Step step = stepFrom(m_position, m_glide.speed); m_movement == Movement::Gliding
        && step.length > 1 && std::abs(m_glide.speed) * step.length > m_snapSpeed)
        scrollTo(step.end, m_snapSeconds);
    float position = m_position;
    bool isOver = false;
    if (m_movement == Movement::Scrolling) {
        m_time = std::min(m_time + seconds, m_seconds);
        isOver = m_time == m_seconds;
        position = isOver ? m_to : mix(m_from, m_to, ease(Ease::OutCubic, m_time / m_seconds));
    } else {
        Glide::Rules rules;
        rules.bounds = m_bounds;
        rules.hasInertia = m_hasInertia;
        rules.slowing = m_slowing;
        rules.restSpeed = 0.01f;
        position += m_glide.advance(wayBack(position), seconds, rules);
        if (m_bounds == ScrollBounds::Clamped)
            position += wayBack(position);
    }
    if (position != m_position) {
        place(position, Cells::Moved);
        moved.tell(position);
    }
    if (isOver)
        rest();
    else if (m_movement == Movement::Gliding && wayBack(m_position) == 0
        && std::abs(m_glide.speed) <= (m_snaps ? m_snapSpeed : 0))
        snap();
}

// --- fingers

float RecyclingList::toEntries(Vec2 screenPoint, const Camera* camera) const
{
    const Rectangle& view = Rectangle::require(object());
    const std::optional<Vec2> finger = view.toLocal(screenPoint, camera);
    const int axis = m_isVertical ? 1 : 0;
    const float step = view.size()[axis] * m_interval;
    if (!finger || step <= 0)
        return m_grip;
    // Lists run to the right and down: a finger that goes left or up shows later entries.
    const float side = m_isVertical != m_isReversed ? 1.f : -1.f;
    return side * (*finger)[axis] / step;
}

// A touch holds a gliding list without telling rested; then either dragBegan takes over or
// dragForgone snaps.
void RecyclingList::dragPossible(PointerData& pointer)
{
    if (pointer.button != 0)
        return;
    if (m_movement != Movement::Gliding)
        return; // it rests, is led somewhere, or another finger moves it
    m_glide.speed = 0;
    m_movement = Movement::Held;
}

void RecyclingList::dragForgone(PointerData&)
{
    if (m_movement == Movement::Held)
        snap();
}

void RecyclingList::dragBegan(PointerData& pointer)
{
    if (pointer.button != 0)
        return;
    m_finger = pointer.id;
    // From the last event on: so the list doesn't jump by what counted as trembling.
    m_grip = toEntries(pointer.position - pointer.movement, pointer.pressCamera);
    m_gripPosition = m_lastPosition = m_position;
    moveBy(Movement::Dragged);
}

// Measured from the grip, not from the last event, so what the bounds take off doesn't add up.
void RecyclingList::dragged(PointerData& pointer)
{
    if (m_movement != Movement::Dragged || pointer.id != m_finger)
        return;
    float position = walk(m_gripPosition, toEntries(pointer.position, pointer.pressCamera) - m_grip);
    const float back = wayBack(position);
    position += back;
    if (m_bounds == ScrollBounds::Elastic)
        position -= Glide::stretch(back, 1 / m_interval);
    place(position, Cells::Moved);
    moved.tell(position);
}

void RecyclingList::dragEnded(PointerData& pointer)
{
    if (m_movement == Movement::Dragged && pointer.id == m_finger)
        m_movement = Movement::Gliding;
}

void RecyclingList::scrolled(PointerData& pointer)
{
    const Vec2 way = pointer.scroll;
    const bool isSideways = std::abs(way.x) > std::abs(way.y);
    const float onwards = isSideways ? way.x : -way.y; // to the right or down, where later entries lie
    const bool isBackwards = m_isReversed && isSideways != m_isVertical;
    m_notches += isBackwards ? -onwards : onwards; // a touchpad sends parts of one
    // The cast cuts towards 0 both ways: three times 0.4 makes one step and leaves 0.2, and -1.2
    // makes -1 and leaves -0.2.
    const auto steps = static_cast<int>(m_notches);
    if (m_count == 0 || steps == 0)
        return;
    m_notches -= static_cast<float>(steps);
    const float from = m_movement == Movement::Scrolling ? m_to : m_position; // or fast notches would be lost
    scrollTo(nearestInt(static_cast<double>(from)) + steps, m_snapSeconds);
}

} // namespace eng
