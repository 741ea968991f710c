/*
 * Keeps a number within a range and moves a fill and a handle along with it. A press or a drag
 * becomes a share of the area, then a value, and passes through setValue, as a new range does.
 * setSilently stores what allowed() lets through and refreshes the look; setValue adds the notice
 * if the stored number differs.
 */
#include "engine/ui/Slider.h"

namespace eng {

float Slider::allowed(float value) const
{
    const float whole = m_isWhole ? static_cast<float>(nearest(static_cast<double>(value))) : value;
    // The bounds may come in reverse, so they are sorted here. Clamping follows rounding: between
    // 0.5 and 3, a whole 0.2 becomes 0 and then 0.5.
    return std::clamp(whole, std::min(m_lowest, m_highest), std::max(m_lowest, m_highest));
}

float Slider::share() const
{
    return m_highest == m_lowest ? 0 : (m_value - m_lowest) / (m_highest - m_lowest);
}

void Slider::setValue(float value)
{
    const float before = m_value;
    setSilently(value);
    if (m_value != before)
        changed.tell(m_value);
}

void Slider::setSilently(float value)
{
    m_value = allowed(value);
    refreshLook();
}

void Slider::setRange(float lowest, float highest)
{
    m_lowest = lowest;
    m_highest = highest;
    // Even an unchanged value may have a new share now; setValue refreshes the look in either
    // case.
    setValue(m_value);
}

void Slider::refreshLook(Showing showing)
{
    const int axis = m_isVertical ? 1 : 0;
    const float share = std::clamp(this->share(), 0.f, 1.f);
    if (m_fill.exists()) {
        Vec2 high = m_fill->anchorMax();
        high[axis] = share;
        m_fill->setAnchors(m_fill->anchorMin(), high);
    }
    if (m_handle.exists()) {
        Vec2 low = m_handle->anchorMin(), high = m_handle->anchorMax();
        low[axis] = high[axis] = share;
        m_handle->setAnchors(low, high);
    }
    Control::refreshLook(showing);
}

void Slider::pointerDown(PointerData& pointer)
{
    Control::pointerDown(pointer);
    follow(pointer);
}

void Slider::dragged(PointerData& pointer)
{
    follow(pointer);
}

void Slider::follow(const PointerData& pointer)
{
    const std::optional<Vec2> point = rectangle().toLocal(pointer.position, pointer.pressCamera);
    if (pointer.button != 0 || !isUsable() || !point)
        return;
    const Rect area = rectangle().area();
    const float share = m_isVertical ? (point->y - area.y) / area.height : (point->x - area.x) / area.width;
    // An area without extent gives infinity or NaN, and the value stays as it was.
    if (std::isfinite(share))
        setValue(mix(m_lowest, m_highest, std::clamp(share, 0.f, 1.f)));
}

} // namespace eng
