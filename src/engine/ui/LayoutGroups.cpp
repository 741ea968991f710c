/*
 * Works out what rows, columns and grids ask for, and places their children one axis at a time.
 * measure() and layout() go through the same list from children(), and lines put the same
 * question, ask(), to each child in both. The width has to be settled before the height, because a
 * grid without fixed counts derives its rows from the width it has. Offsets run from the left or
 * lower edge, and mirroring happens in placeIn() alone.
 */
#include "engine/ui/LayoutGroups.h"

#include "engine/text/ReadingDirection.h"

namespace eng {

namespace {

/// From the group's left or lower edge; in a language that is read from the right, all of it is mirrored.
void placeIn(const Rectangle& group, Rectangle& child, Axis axis, float from, float size)
{
    // A child 50 wide at 10 in a group 300 wide lands at 300 - 10 - 50 = 240. `from` already
    // contains the left padding, which thus moves to the right side too.
    const bool isMirrored = axis == Axis::Horizontal && readsFromRight();
    child.placeInParent(axis, isMirrored ? group.size().x - from - size : from, size);
}

} // namespace

// --- all groups

void LayoutGroup::setPadding(Vec4 padding)
{
    m_padding = padding;
    changed();
}

void LayoutGroup::setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    m_horizontal = horizontal;
    m_vertical = vertical;
    changed();
}

float LayoutGroup::alignment(Axis axis) const
{
    // Relies on enumerator values from 0 to 2: they become 0, 0.5 and 1 across, but 1, 0.5 and 0
    // upwards, where 0 is the bottom.
    if (axis == Axis::Horizontal)
        return static_cast<float>(m_horizontal) / 2;
    return 1 - static_cast<float>(m_vertical) / 2;
}

float LayoutGroup::paddingAround(Axis axis) const
{
    return m_padding[static_cast<int>(axis)] + m_padding[static_cast<int>(axis) + 2];
}

float LayoutGroup::room(Axis axis) const
{
    return rectangle().size()[static_cast<int>(axis)] - paddingAround(axis);
}

// Refills one buffer of the group and returns a reference to it. A second call inside a loop over
// the result would clear the list under that loop; counts() and growth() make such a call.
const std::vector<Rectangle*>& LayoutGroup::children() const
{
    m_children.clear();
    for (const Object* child : object().children()) {
        if (!child->isOn() || child->isDying())
            continue;
        const LayoutElement* element = child->get<LayoutElement>();
        Rectangle* rectangle = Rectangle::of(*child);
        // A disabled LayoutElement can't leave its child out.
        if (rectangle && !(element && element->isEnabled() && element->isLeftOut()))
            m_children.push_back(rectangle);
    }
    return m_children;
}

// --- rows and columns

void LineLayout::setSpacing(float spacing)
{
    m_spacing = spacing;
    changed();
}

void LineLayout::setStretch(bool width, bool height)
{
    m_stretchesWidth = width;
    m_stretchesHeight = height;
    changed();
}

LayoutSize LineLayout::ask(const Rectangle& child, Axis axis) const
{
    const FitContent* fit = child.object().get<FitContent>();
    const LayoutElement* element = child.object().get<LayoutElement>();
    const LayoutSize own = element ? element->measure(axis) : LayoutSize{};
    LayoutSize size;
    if ((fit && fit->kind(axis) != FitKind::Own) || own.preferred >= 0 || own.minimum >= 0) {
        size = eng::measure(child.object(), axis);
        if (fit)
            size = {fit->limited(axis, size.minimum), fit->limited(axis, size.preferred), size.flexible};
    } else {
        // A stretched child's own size is what the last layout gave it: it says nothing.
        const float present = stretches(axis) || own.flexible > 0 ? 0 : child.size()[static_cast<int>(axis)];
        // Equal minimum and preferred sizes mean that such a child gives up nothing when room is
        // short.
        size = {present, present, std::max(own.flexible, 0.f)};
    }
    if (stretches(axis))
        size.flexible = std::max(size.flexible, 1.f);
    return size;
}

LayoutSize LineLayout::measure(Axis axis) const
{
    // Three children of 50 with a spacing of 10 and a padding of 5 on both sides ask for 150 + 20
    // + 10 = 180 along the line; across it the largest child counts.
    LayoutSize whole{0, 0, -1};
    const auto& children = this->children();
    for (const Rectangle* child : children) {
        const LayoutSize size = ask(*child, axis);
        if (axis == m_line) {
            whole.minimum += size.minimum;
            whole.preferred += size.preferred;
        } else {
            whole.minimum = std::max(whole.minimum, size.minimum);
            whole.preferred = std::max(whole.preferred, size.preferred);
        }
    }
    const float gaps
        = axis == m_line && !children.empty() ? m_spacing * static_cast<float>(children.size() - 1) : 0;
    whole.minimum += gaps + paddingAround(axis);
    whole.preferred += gaps + paddingAround(axis);
    return whole;
}

void LineLayout::layout(Axis axis, bool)
{
    if (axis == m_line)
        placeAlong(axis);
    else
        placeAcross(axis);
}

void LineLayout::placeAlong(Axis axis)
{
    const auto& children = this->children();
    if (children.empty())
        return;
    float minimum = 0, preferred = 0, flexible = 0;
    for (const Rectangle* child : children) {
        const LayoutSize size = ask(*child, axis);
        minimum += size.minimum;
        preferred += size.preferred;
        flexible += size.flexible;
    }
    const float room = this->room(axis) - m_spacing * static_cast<float>(children.size() - 1);
    const float spare = std::max(0.f, room - preferred);
    // Too little room: everybody gives up the same share of what it doesn't need.
    const float share
        = preferred > minimum ? std::clamp((room - minimum) / (preferred - minimum), 0.f, 1.f) : 1;
    const bool isColumn = axis == Axis::Vertical;
    // Flexible children use up the spare room and leave 0 for the alignment. With less room than
    // the minimum this is negative, and the line sticks out: centred, by half on either side.
    const float rest = room
        - (share < 1           ? mix(minimum, preferred, share)
                : flexible > 0 ? preferred + spare
                               : preferred);
    const float whole = this->room(axis);
    float at = (isColumn ? 1 - alignment(axis) : alignment(axis)) * rest; // from where the line begins
    for (Rectangle* child : children) {
        const LayoutSize size = ask(*child, axis);
        const float length = mix(size.minimum, size.preferred, share)
            + (flexible > 0 ? spare * size.flexible / flexible : 0);
        // A column advances downwards while places count upwards: in a room of 200 the first child
        // of 50, with `at` 0, goes to 150.
        placeIn(
            rectangle(), *child, axis, paddingBefore(axis) + (isColumn ? whole - at - length : at), length);
        at += length + m_spacing;
    }
}

void LineLayout::placeAcross(Axis axis)
{
    const float room = this->room(axis);
    for (Rectangle* child : children()) {
        const LayoutSize size = ask(*child, axis);
        // Nothing is shared across the line, so each child is fitted by itself. One that isn't
        // flexible keeps its preferred size even where that exceeds the room.
        const float length = size.flexible > 0 ? std::max(room, size.minimum) : size.preferred;
        placeIn(rectangle(), *child, axis, paddingBefore(axis) + (room - length) * alignment(axis), length);
    }
}

// --- grids

void GridLayout::setCell(Vec2 size, Vec2 spacing)
{
    m_cell = size;
    m_spacing = spacing;
    changed();
}

void GridLayout::setColumns(int columns)
{
    m_columns = columns;
    changed();
}

void GridLayout::setMostGrowth(float factor)
{
    m_mostGrowth = factor;
    changed();
}

Int2 GridLayout::counts() const
{
    // Counting an empty grid as one child keeps columns and rows at 1 or more, so the divisions by
    // them hold.
    const int count = std::max(1, static_cast<int>(children().size()));
    int columns = m_columns;
    if (m_rows > 0) // fixed columns become more before there are more rows
        columns = std::max(columns, (count + m_rows - 1) / m_rows);
    // n cells have n - 1 gaps, so one spacing is added to the room: 320 holds (320 + 10) / (100 +
    // 10) = 3 cells of 100. The 0.01 keeps a rounding error from costing a column.
    if (columns <= 0)
        columns = cut<int>(
            (room(Axis::Horizontal) + m_spacing.x + 0.01f) / std::max(m_cell.x + m_spacing.x, 0.01f));
    columns = std::clamp(columns, 1, count);
    const int rows = (count + columns - 1) / columns;
    if (m_evensRows)
        columns = (count + rows - 1) / rows;
    return {columns, rows};
}

float GridLayout::growth() const
{
    if (m_mostGrowth <= 0)
        return 1;
    // The gaps grow along with the cells. Three columns of 100 with gaps of 10 need 320, so a room
    // of 160 gives 0.5; the tighter axis decides for both.
    const Vec2 needed = Vec2(counts()) * (m_cell + m_spacing) - m_spacing;
    return std::min({m_mostGrowth, room(Axis::Horizontal) / std::max(needed.x, 1.f),
        room(Axis::Vertical) / std::max(needed.y, 1.f)});
}

LayoutSize GridLayout::measure(Axis axis) const
{
    const int i = static_cast<int>(axis);
    const auto count = static_cast<float>(counts()[i]);
    const float size = count * m_cell[i] + (count - 1) * m_spacing[i] + paddingAround(axis);
    // A grid with nothing fixed can wrap down to one column, so one cell is its minimum width.
    // Growth is not part of what it asks.
    const bool wraps = axis == Axis::Horizontal && m_columns <= 0 && m_rows <= 0;
    return {wraps ? m_cell.x + paddingAround(axis) : size, size, -1};
}

void GridLayout::layout(Axis axis, bool)
{
    const int i = static_cast<int>(axis);
    const Int2 counts = this->counts();
    const float growth = this->growth(), size = m_cell[i] * growth, step = size + m_spacing[i] * growth;
    const float taken = static_cast<float>(counts[i]) * step - m_spacing[i] * growth;
    const float from = paddingBefore(axis) + (room(axis) - taken) * alignment(axis);
    const auto& children = this->children();
    const int missing = counts.x * counts.y - static_cast<int>(children.size()); // in the last row
    // Seven in four columns leave one cell missing; centred, the last row moves by half a step.
    const float lastRowShift
        = m_evensRows && axis == Axis::Horizontal ? static_cast<float>(missing) * step * alignment(axis) : 0;
    int place = 0;
    for (Rectangle* child : children) {
        const int row = place / counts.x;
        // Cells count from the bottom, so the first of three rows gets cell 2.
        const int cell = axis == Axis::Horizontal ? place % counts.x : counts.y - 1 - row;
        const float shift = row == counts.y - 1 ? lastRowShift : 0;
        placeIn(rectangle(), *child, axis, from + static_cast<float>(cell) * step + shift, size);
        ++place;
    }
}

} // namespace eng
