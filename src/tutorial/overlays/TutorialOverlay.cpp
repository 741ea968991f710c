/*
 * Brings in the parts of an overlay in order and keeps them beside their targets. OnShow makes the
 * buttons, hides what has to wait, subscribes Follow to the canvas's drawing and starts Animate,
 * which closes the hole and then brings the rest. Follow joins the buttons' places into one box,
 * from which the hole and the speech take theirs. A tap runs from a button through OnTapped to
 * OnChosen.
 */
#include "tutorial/overlays/TutorialOverlay.h"

#include "engine/ui/Canvases.h"
#include "ui/widgets/Fingertip.h"

namespace Corvane {

void TutorialOverlay::OnShow(bool)
{
    SetupButtons();
    if (m_ProgressBar)
        m_ProgressBar->object().setActive(Data().HasTimeOut());
    ShowTexts(m_TutorialTexts);
    for (const eng::Handle<eng::Object>& object : m_OtherObjects)
        object->setActive(false);
    if (m_Speech)
        m_Speech->object().setActive(false);
    m_BeforeDraw = eng::Canvases::current().beforeDraw.subscribe({this, &TutorialOverlay::Follow});
    Run(Animate());
}

void TutorialOverlay::OnBeforeHide(bool, bool)
{
    // From here on Follow can neither move the parts nor fail the choice because a target goes
    // during the fade.
    m_BeforeDraw.end();
    m_CanvasGroup->setTakesPointers(false); // the screen below is free while this one fades
}

void TutorialOverlay::SetupButtons()
{
    if (!m_Button)
        return;
    // An heir that doesn't cover its targets gets an empty list here, and so a single button
    // without a target, whose tap reports 0.
    const auto targets = CoversTargets() ? Data().Targets : decltype(Data().Targets)();
    m_Buttons = {m_Button};
    while (m_Buttons.size() < targets.size())
        m_Buttons.emplace_back(&eng::copy(*m_Button, m_Button->object().parent()));
    for (size_t i = 0; i < m_Buttons.size(); ++i) {
        m_Buttons[i]->Setup(static_cast<int>(i), i < targets.size() ? targets[i].get() : nullptr);
        m_Buttons[i]->Tapped.add({this, &TutorialOverlay::OnTapped});
        m_Buttons[i]->object().setActive(Data().WaitsForClick());
    }
}

eng::Task<> TutorialOverlay::Animate()
{
    const eng::CancelToken life = eng::life(*this);
    if (m_Hole) {
        // Taps during the closing count only if the step has a time-out; otherwise the buttons
        // wait until the hole is at its place.
        SetInteractable(Data().HasTimeOut());
        co_await m_Hole->Animate();
        // The overlay may have gone during the wait, so no member may be touched before this
        // check.
        life.throwIfCancelled();
        SetInteractable(true);
    }
    for (const eng::Handle<eng::Object>& object : m_OtherObjects)
        object->setActive(true);
    if (m_Speech)
        m_Speech->object().setActive(!Data().Texts.empty());
    for (const eng::Handle<BaseTextRevealer>& text : m_TextRevealers)
        text->Play();
    for (const eng::Handle<AnimationHandler>& animation : m_OtherAnimations)
        Run(animation->PlayAnimationAsync(eng::Clock::Real));
}

/// The first tap only completes the texts.
void TutorialOverlay::OnTapped(int target)
{
    if (!BaseTextRevealer::Complete(m_TextRevealers))
        OnChosen(target);
}

void TutorialOverlay::SetInteractable(bool interactable)
{
    for (const eng::Handle<TutorialButtonObject>& button : m_Buttons)
        button->setInteractable(interactable);
}

void TutorialOverlay::OnProgressChange(float progress)
{
    if (m_ProgressBar)
        m_ProgressBar->SetProgress(progress);
}

// --- the places of its parts

void TutorialOverlay::Follow()
{
    if (m_Buttons.empty() || Data().Targets.empty() || !CoversTargets())
        return;
    eng::Vec2 low(FLT_MAX), high(-FLT_MAX);
    for (const eng::Handle<TutorialButtonObject>& button : m_Buttons) {
        // One lost target ends the whole pass, since the box would be incomplete without it.
        if (!button->Follow())
            return Fail(std::make_exception_ptr(
                eng::Error(eng::ErrorKind::InvalidState, "the element that the tutorial shows has gone")));
        const eng::Rect place = button->rectangle().areaInParent();
        low = glm::min(low, {place.x, place.y});
        high = glm::max(high, {place.right(), place.top()});
    }
    const eng::Rect room = m_Buttons.front()->rectangle().parent()->area();
    // The box counts from the parent's edge and the hole from the pivot: 586 in a room that starts
    // at -500 becomes 86.
    if (m_Hole)
        m_Hole->SetPlace({low.x + room.x, low.y + room.y, high.x - low.x, high.y - low.y});
    if (m_Pointer) {
        // Of two or three buttons the second gets the hand. The box then grows by the hand's reach
        // to keep the speech clear of it, while the hole, already placed, stays tight.
        const float reach = PointAt(m_Buttons[m_Buttons.size() / 2]->rectangle().areaInParent());
        (reach > 0 ? high : low).y += reach;
    }
    if (m_Speech)
        SpeakBeside(low, high, room.size());
}

float TutorialOverlay::PointAt(const eng::Rect& target) const
{
    // With a hand of 170, a target whose lower edge is at 120 has no room below it, so the hand
    // comes from above.
    const bool pointsDown = m_ComesFromAbove || target.y < m_HandSize;
    const float fromEdge = FingertipDepth(target.height), reach = std::max(m_HandSize - fromEdge, 0.f);
    m_Pointer->placeInParent(eng::Axis::Horizontal, target.centre().x, 0);
    m_Pointer->placeInParent(
        eng::Axis::Vertical, pointsDown ? target.top() - fromEdge : target.y + fromEdge, 0);
    m_Pointer->object().setLocalAngles(eng::Vec3(0, 0, pointsDown ? 180 : 0));
    // At 950 in a parent 1080 wide, a hand of 170 would end at 1120 and is mirrored. One that
    // points down never is.
    const bool hasRoom = pointsDown || target.centre().x + m_HandSize < m_Pointer->parent()->size().x;
    m_Pointer->object().setLocalScale({hasRoom ? 1.f : -1.f, 1, 1}); // else its arm comes from the left
    return pointsDown ? reach : -reach;
}

void TutorialOverlay::SpeakBeside(eng::Vec2 low, eng::Vec2 high, eng::Vec2 room) const
{
    const eng::Vec2 size = m_Speech->size();
    // Keeps the upper limit from falling below the lower one, which std::clamp doesn't allow: a
    // speech of 950 in a room of 1000 gives 50 for both.
    const float most = std::max(room.x - size.x - m_SpeechDistance, m_SpeechDistance);
    const float x = std::clamp((low.x + high.x - size.x) / 2, m_SpeechDistance, most);
    // The sum is twice the middle of the box: 300 + 500 is less than a height of 2000, so the
    // speech goes above.
    const bool isAbove = m_ComesFromAbove || low.y + high.y < room.y;
    m_Speech->placeInParent(eng::Axis::Horizontal, x, size.x);
    m_Speech->placeInParent(
        eng::Axis::Vertical, isAbove ? high.y + m_SpeechDistance : low.y - m_SpeechDistance - size.y, size.y);
}

} // namespace Corvane
