/*
 * Turns fingers, taps and the wheel into a target zoom, towards which lateUpdate() glides the
 * content's scale while one point stays in place. Fingers are listed from dragPossible() until
 * Lift(), and m_Gesture decides whether their moves go to the base class, to the zoom or nowhere.
 * StartZoom() notes the zoom and the focus that a gesture works from.
 */
#include "ui/scrolling/ZoomableScrollRect.h"

#include "engine/input/Input.h"
#include "engine/tasks/Time.h"

namespace Corvane {

void ZoomableScrollRect::ResetZoom()
{
    ZoomTo(m_DefaultZoom);
    // With the scale already at the target, lateUpdate() has nothing to glide.
    content()->object().setLocalScale(eng::Vec3(m_CurrentZoom, m_CurrentZoom, 1));
}

// --- fingers

eng::Vec2 ZoomableScrollRect::InView(const eng::PointerData& pointer) const
{
    return viewport().toLocal(pointer.position, pointer.pressCamera).value_or(eng::Vec2(0));
}

void ZoomableScrollRect::Follow(const eng::PointerData& pointer)
{
    const auto finger = std::ranges::find(m_Fingers, pointer.id, &Finger::Id);
    if (finger != m_Fingers.end())
        finger->Position = InView(pointer);
}

void ZoomableScrollRect::StartZoom(Gesture gesture, eng::Vec2 inView)
{
    m_Gesture = gesture;
    m_StartZoom = m_CurrentZoom;
    // The focus is kept in the content's own coordinates, so it names the same spot at any scale.
    const eng::Vec3 point = viewport().object().toWorld(eng::Vec3(inView, 0));
    m_Focus = eng::Vec2(content()->object().toLocal(point));
}

void ZoomableScrollRect::dragPossible(eng::PointerData& pointer)
{
    ScrollView::dragPossible(pointer);
    if (pointer.button != 0 || !content())
        return;
    m_Fingers.push_back({pointer.id, InView(pointer)});
    const size_t touches = eng::Input::current().touches().size();
    if (pointer.id > 0 && touches > m_Fingers.size()) {
        m_Gesture = Gesture::Spent; // another finger holds something else
    } else if (m_Fingers.size() == 2 && m_Gesture == Gesture::None) {
        letGo();
        StartZoom(Gesture::Pinch, (m_Fingers[0].Position + m_Fingers[1].Position) / 2.f);
        // At least 1, since dragged() divides by it. Fingers that go from 100 to 150 apart turn a
        // start zoom of 1 into 1.5.
        m_StartDistance = std::max(FingerDistance(), 1.f);
    }
}

void ZoomableScrollRect::dragBegan(eng::PointerData& pointer)
{
    Follow(pointer);
    if (m_Gesture != Gesture::None || m_Fingers.empty() || m_Fingers.front().Id != pointer.id)
        return;
    // The exchange uses the tap up, so one tap starts one zoom at most.
    if (std::exchange(m_TapTime, 0.f) > 0)
        StartZoom(Gesture::OneFinger, m_Tap);
    else
        ScrollView::dragBegan(pointer);
}

// A pinch multiplies the start zoom, a single finger adds to it: a pull down by a fifth of the
// view's width adds 0.2 * 2.5 = 0.5. Start keeps the place where the finger came down, as Follow()
// changes only Position.
void ZoomableScrollRect::dragged(eng::PointerData& pointer)
{
    Follow(pointer);
    if (m_Gesture == Gesture::Pinch && m_Fingers.size() >= 2)
        ZoomTo(m_StartZoom * FingerDistance() / m_StartDistance);
    else if (m_Gesture == Gesture::OneFinger) // down zooms in
        ZoomTo(m_StartZoom
            + (m_Fingers.front().Start.y - m_Fingers.front().Position.y) / viewport().size().x * 2.5f);
    else if (m_Gesture == Gesture::None)
        ScrollView::dragged(pointer);
}

void ZoomableScrollRect::dragForgone(eng::PointerData& pointer)
{
    if (m_Gesture == Gesture::None && pointer.id > 0) {
        const bool isSecond = m_TapTime > 0;
        m_Tap = InView(pointer);
        // A second tap clears the time, so a third counts as a first one again.
        m_TapTime = isSecond ? 0 : m_SingleWaitTime;
        if (isSecond)
            ZoomInOrBack();
    }
    Lift(pointer);
}

void ZoomableScrollRect::ZoomInOrBack()
{
    // With the default settings closer is 1.7: a zoom below 1.615 goes there, a higher one returns
    // to 0.85.
    const float closer = std::min(2 * m_DefaultZoom, m_MaxZoom);
    StartZoom(Gesture::None, m_Tap);
    ZoomTo(m_CurrentZoom < 0.95f * closer ? closer : m_DefaultZoom);
}

void ZoomableScrollRect::dragEnded(eng::PointerData& pointer)
{
    // Asked before Lift(), which may reset the gesture to None and would then pass the end of a
    // pinch to the base class.
    if (m_Gesture == Gesture::None)
        ScrollView::dragEnded(pointer);
    Lift(pointer);
}

void ZoomableScrollRect::Lift(eng::PointerData& pointer)
{
    std::erase_if(m_Fingers, [&](const Finger& finger) { return finger.Id == pointer.id; });
    // After a pinch loses one finger, the other moves nothing until it is lifted too.
    if (m_Gesture != Gesture::None)
        m_Gesture = m_Fingers.empty() ? Gesture::None : Gesture::Spent;
}

void ZoomableScrollRect::scrolled(eng::PointerData& pointer)
{
    if (!content())
        return;
    stop();
    StartZoom(m_Gesture, InView(pointer));
    ZoomTo(m_CurrentZoom * (1 + pointer.scroll.y * 0.1f * m_MouseWheelSensitivity));
}

void ZoomableScrollRect::disabled()
{
    m_Fingers.clear(); // those that are still down do nothing any more
    m_Gesture = Gesture::None;
    m_TapTime = 0;
    ScrollView::disabled();
}

// --- the content

void ZoomableScrollRect::lateUpdate()
{
    const float seconds = eng::realFrameTime();
    m_TapTime = std::max(0.f, m_TapTime - seconds);
    if (content()) {
        const float scale = content()->object().localScale().x;
        if (std::abs(m_CurrentZoom - scale) > 0.001f) {
            // The cap at 1 keeps a long frame from overshooting; at speed 10, a frame of 0.02
            // seconds covers a fifth of the rest.
            const float next = eng::mix(scale, m_CurrentZoom, std::min(1.f, m_ZoomLerpSpeed * seconds));
            content()->object().setLocalScale(eng::Vec3(next, next, 1));
            // Makes up for the focus's shift: from scale 1 to 1.1, a focus at 100 would move to
            // 110, so the content moves by -10.
            moveContent(content()->position() + (scale - next) * m_Focus);
        }
    }
    ScrollView::lateUpdate();
}

} // namespace Corvane
