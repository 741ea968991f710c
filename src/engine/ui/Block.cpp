/*
 * Paints a block from its stored look and moves it when its control is pressed or released.
 * Setters store values and call changed(); painting then gathers them through style(), which mixes
 * in the disabled colours and the present depth. showState() starts sink(), a task that changes
 * the depth frame by frame through setSunk().
 */
#include "engine/ui/Block.h"

#include "engine/motion/Ease.h"
#include "engine/tasks/Wait.h"

namespace eng {

namespace {

constexpr float PressSeconds = 0.06f, ReleaseSeconds = 0.12f;

} // namespace

Block::Tones Block::tones() const
{
    const std::string& hue = m_hue;
    if (hue.empty())
        return {m_light, m_base, m_dark};
    // The palette is asked again only when the hue differs from the remembered one. A hue "red"
    // looks up "red-light", "red" and "red-dark".
    if (m_knownHue != hue) {
        m_hueTones = {paletteColour(hue + "-light"), paletteColour(hue), paletteColour(hue + "-dark")};
        m_knownHue = hue;
    }
    return m_hueTones;
}

void Block::setHue(std::string_view hue)
{
    m_hue.setText(hue);
    changed();
}

void Block::setTones(const Tones& tones)
{
    // Without clearing the hue, tones() would go on returning its colours instead of these.
    m_hue = {};
    m_light = tones.light;
    m_base = tones.base;
    m_dark = tones.dark;
    changed();
}

void Block::setStyle(const BlockStyle& style)
{
    m_ink = style.ink;
    m_outline = style.outline;
    m_edge = style.edge;
    m_ring = style.ring;
    m_lip = style.lip;
    m_shadow = style.shadow;
    m_split = style.split;
    m_isOpenBelow = style.isOpenBelow;
    setTones({style.light, style.base, style.dark});
}

void Block::setRadius(float radius)
{
    m_radius = radius;
    changed();
}

void Block::setFillAmount(float amount)
{
    constexpr double Steps = 1000; // finer ones can't be seen
    const bool isSeen
        = nearest(Steps * static_cast<double>(m_fillAmount)) != nearest(Steps * static_cast<double>(amount));
    // Reaching or leaving the ends counts even within one step: 0.9996 and 1 both round to 1000,
    // but only the latter is full and loses its fill line.
    const bool isFull = (m_fillAmount >= 1) != (amount >= 1), isEmpty = (m_fillAmount <= 0) != (amount <= 0);
    m_fillAmount = amount;
    if (isSeen || isFull || isEmpty)
        changed();
}

void Block::setRing(float width)
{
    m_ring = width;
    changed();
}

BlockStyle Block::style() const
{
    BlockStyle style;
    const Tones tones = m_isOff ? Tones{m_offLight, m_offBase, m_offDark} : this->tones();
    style.light = tones.light;
    style.base = tones.base;
    style.dark = tones.dark;
    style.ink = m_ink;
    style.outline = m_outline;
    style.edge = m_edge;
    style.ring = m_ring;
    style.lip = mix(m_lip, std::min(m_lip, m_pressedLip), m_sunk);
    // Clamped because the release easing overshoots, taking m_sunk below 0 for a moment.
    style.shadow = m_shadow * std::clamp(1 - m_sunk, 0.f, 1.f);
    style.split = m_split;
    style.isOpenBelow = m_isOpenBelow;
    return style;
}

void Block::paint(Painter& painter) const
{
    paintBlock(painter, painter.area());
}

void BlockRow::paint(Painter& painter) const
{
    const Rect& area = painter.area();
    // Only whole blocks are painted: with width 64 and step 104, an area 300 wide gets three, at
    // 0, 104 and 208. A step of 0 or less paints none, as the loop would never end.
    for (float x = area.x; x + m_width <= area.right() && m_step > 0; x += m_step)
        paintBlock(painter, {x, area.y, m_width, area.height});
}

void Block::paintBlock(Painter& painter, const Rect& area) const
{
    const Fill fill{m_fillKind, m_fillAmount, m_fillIsReversed};
    painter.block(area, m_radius, style(), shownColour(), fill);
    if (m_fillLine == 0 || m_fillKind != FillKind::Across || m_fillAmount <= 0 || m_fillAmount >= 1)
        return;
    // The same block in ink, of which only the line remains: so it keeps to the round ends.
    const float end = area.width * m_fillAmount;
    const float from = m_fillIsReversed ? area.right() - end : area.x + std::max(0.f, end - m_fillLine);
    BlockStyle ink;
    ink.light = ink.base = ink.dark = ink.ink = m_ink;
    painter.blockPart(area, m_radius, ink, shownColour(), {from, area.y, m_fillLine, area.height});
}

void Block::showState(ControlState state, Showing showing)
{
    const bool isOff = state == ControlState::Disabled;
    if (m_isOff != isOff) {
        m_isOff = isOff;
        changed();
    }
    const float depth = state == ControlState::Pressed ? 1 : 0;
    // Counted up even when the state shows at once, so that a running sink() stops and can't
    // overwrite the new depth.
    ++m_movement;
    if (showing == Showing::AtOnce || m_lip <= m_pressedLip)
        setSunk(depth);
    else if (m_sunk != depth)
        detach(sink(depth));
}

Task<> Block::sink(float depth)
{
    const int movement = m_movement;
    const CancelToken alive = life(*this);
    const float from = m_sunk, seconds = depth > 0 ? PressSeconds : ReleaseSeconds;
    for (float time = 0; time < seconds;) {
        co_await nextFrame(alive);
        // Another showState() may have run during the wait; the newer movement then owns m_sunk.
        if (movement != m_movement)
            co_return;
        // Capped so that the last step lands exactly on the end of the movement.
        time = std::min(time + realFrameTime(), seconds);
        setSunk(mix(from, depth, depth > 0 ? time / seconds : ease(Ease::OutBack, time / seconds)));
    }
}

void Block::setSunk(float share)
{
    if (m_sunk == share)
        return;
    m_sunk = share;
    // The shift equals what style() takes off the lip: with 13 and 4, a full press moves by 9.
    rectangle().setSunk({0, -std::max(0.f, m_lip - m_pressedLip) * share});
}

} // namespace eng
