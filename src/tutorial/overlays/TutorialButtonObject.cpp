/*
 * Lays a button over an element of the screen below. Setup binds the two, and Follow must be
 * called again whenever the element may have moved.
 */
#include "tutorial/overlays/TutorialButtonObject.h"

#include "ui/widgets/GuiButton.h"

namespace Corvane {

void TutorialButtonObject::Setup(int index, eng::Rectangle* target)
{
    m_Index = index;
    m_Target = target;
    // Kept apart from the handle, so that Follow can tell a target that has gone, which is a
    // failure, from none at all.
    m_HasTarget = target != nullptr;
}

bool TutorialButtonObject::Follow()
{
    if (!m_HasTarget)
        return true;
    if (!m_Target || !m_Target->isRunning())
        return false;
    const eng::Rectangle& parent = *rectangle().parent();
    eng::Vec2 low(FLT_MAX), high(-FLT_MAX);
    for (const eng::Vec3& corner : m_Target->corners()) {
        const eng::Vec2 point = parent.toLocal(eng::Vec2(corner)).value_or(eng::Vec2(0));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    const eng::Rect room = parent.area();
    // Corners at x 100 and 300 in a parent that starts at -500, with a margin of 14, give 586 and
    // 814 from its edge.
    low -= eng::Vec2(room.x, room.y) + m_Margin;
    high -= eng::Vec2(room.x, room.y) - m_Margin;
    rectangle().placeInParent(eng::Axis::Horizontal, low.x, high.x - low.x);
    rectangle().placeInParent(eng::Axis::Vertical, low.y, high.y - low.y);
    return true;
}

void TutorialButtonObject::pointerClicked(eng::PointerData& pointer)
{
    GuiButton::Remember(object(), pointer);
    Button::pointerClicked(pointer);
}

} // namespace Corvane
