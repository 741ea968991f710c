#include "ui/widgets/GuiButton.h"

#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Canvases.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/SpendingButton.h"

namespace Corvane {

namespace {

// real seconds
constexpr double GlobalBlockTimeDelay = 0.2;
constexpr double BlockTimeDelay = 0.1;
constexpr double HastyTime = 0.8; // with the fade of the screen that has gone
constexpr double DoubleTapTime = 0.4;
constexpr float SameSpot = 0.06f; // of the screen's height: a fingertip
constexpr float AutorepeatDelay = 0.3f;
constexpr float AutorepeatInterval = 0.1f;
constexpr float AutorepeatFastInterval = 0.0333f;
constexpr float AutorepeatToggleInterval = 0.5f;
constexpr int AutorepeatFastLimit = 4;

float Or(float chosen, float common)
{
    return chosen > 0 ? chosen : common;
}

bool IsBlocked(double until)
{
    return until > eng::sinceStart();
}

struct Tap {
    eng::Handle<const eng::Object> Button{};
    std::string Name{}; // the button's
    const void* Screen = nullptr; // only compared
    double Time = -1; // real
    eng::Vec2 Pixel{0};
    bool IsOnCurtain = false;
};
eng::PerEngine<Tap> LastTap; // on any button

Tap TapOn(const eng::Object& object, const eng::PointerData& pointer)
{
    return {&object, object.name(), object.above<ScreenView>(), eng::sinceStart(), pointer.position};
}

/// How long a finger rests on its spot before it means another button there.
double PauseBetween(const Tap& last, const Tap& now)
{
    const bool isSame = last.Name == now.Name; // like the way back over several pages, or the next row
    if (last.Button == now.Button) // the first tap may have spent all that there was
        return now.Button->get<GuiButton>()->isInteractable() ? 0 : DoubleTapTime;
    if (last.Screen == now.Screen) {
        const bool isStill = last.Button && last.Button->isActive();
        return isStill || isSame || last.IsOnCurtain || now.IsOnCurtain ? 0 : DoubleTapTime;
    }
    if ((last.IsOnCurtain && !now.IsOnCurtain) || now.Button->get<SpendingButton>())
        return HastyTime;
    return isSame ? 0 : DoubleTapTime;
}

/// Not the other half of a double tap, on what has just come or was below.
bool IsMeantFor(const GuiButton& button, const eng::PointerData& pointer)
{
    if (pointer.id == GuiButton::NoFinger)
        return true;
    Tap& last = *LastTap;
    Tap now = TapOn(button.object(), pointer);
    now.IsOnCurtain = button.IsCurtain();
    const float spot = SameSpot * eng::Canvases::current().screen().height;
    if (last.Time >= 0 && IsBlocked(last.Time + PauseBetween(last, now))
        && glm::distance(last.Pixel, now.Pixel) < spot) {
        last.Time = now.Time; // until the finger has paused
        return false;
    }
    last = now;
    return true;
}

} // namespace

eng::Handle<eng::Object> GuiButton::EnabledTransform;
eng::PerEngine<double> GuiButton::s_BlockedUntil;
eng::PerEngine<double> GuiButton::s_ReleaseBlockedUntil;

void GuiButton::SetListener(const eng::Callback<>& listener)
{
    clicked.clear();
    clicked.add(listener);
}

void GuiButton::click()
{
    if (IsBlocked(m_UseGlobalDelay ? *s_BlockedUntil : m_BlockedUntil))
        return;
    const double now = eng::sinceStart();
    *s_BlockedUntil = now + GlobalBlockTimeDelay;
    m_BlockedUntil = now + BlockTimeDelay;
    clicked.tell();
}

void GuiButton::Rest()
{
    *s_BlockedUntil = eng::sinceStart() + DoubleTapTime;
}

void GuiButton::Remember(const eng::Object& tapped, const eng::PointerData& pointer)
{
    *LastTap = TapOn(tapped, pointer);
}

bool GuiButton::HasJustClicked() const
{
    return IsBlocked(m_BlockedUntil + DoubleTapTime);
}

bool GuiButton::IsAbove(const eng::Object* part) const
{
    while (part && part != &object())
        part = part->parent();
    return part != nullptr;
}

bool GuiButton::IsCovered(const eng::Object* under) const
{
    return under && !IsAbove(under) && under->above<ScreenView>() != object().above<ScreenView>();
}

void GuiButton::PlayClickSound() const
{
    if (isRunning() && isUsable())
        ISoundService::PlayNow(m_ClickSoundAction, SoundOf::Interface);
}

void GuiButton::Release()
{
    if (IsBlocked(m_UseGlobalDelay ? *s_ReleaseBlockedUntil : m_ReleaseBlockedUntil))
        return;
    m_ReleaseBlockedUntil = m_BlockedUntil;
    *s_ReleaseBlockedUntil = *s_BlockedUntil;
    Released.tell();
}

void GuiButton::Refuse()
{
    if (!eng::tween::isRunning(ScaledObject()))
        eng::tween::punchRotation(ScaledObject(), {0, 0, 2.5f}, 0.3, 8, 0.5f).on(eng::Clock::Real);
    Refused.tell();
}

// --- what fingers do

void GuiButton::pointerDown(eng::PointerData& pointer)
{
    if (isPressed()) { // by another finger: both are one tap
        pointer.isClickPossible = false;
        return;
    }
    m_HoldTriggered = false;
    if (IsLocked() || !isUsable() || pointer.button != 0)
        return;
    Button::pointerDown(pointer);
    if (m_Iteraction != ButtonInteraction::OnReleaseIgnorePress)
        PressScaleEffect(true);
    if (m_Iteraction == ButtonInteraction::HoldToToggleAutoplay) {
        eng::stop(m_HoldRoutine);
        m_HoldRoutine = eng::run(*this, Hold());
    } else if (m_Iteraction == ButtonInteraction::OnPress
        || m_Iteraction == ButtonInteraction::OnPressAutorepeat) {
        eng::stop(m_Pressed);
        m_Pressed = eng::run(*this, Press());
    }
}

void GuiButton::pointerUp(eng::PointerData& pointer)
{
    if (IsLocked())
        return CancelPointerPress(pointer);
    eng::stop(m_HoldRoutine);
    Button::pointerUp(pointer);
    const eng::Object* under = pointer.under.get();
    if (!isInteractable() && pointer.isClickPossible && pointer.button == 0 && IsAbove(under)) {
        eng::stop(m_Pressed);
        m_Autorepeats = 0;
        PressScaleEffect(false);
        if (IsMeantFor(*this, pointer))
            Refuse();
        return;
    }
    // by design: a finger at its edge may slip off, as long as it doesn't move away
    const bool isClick = isUsable() && pointer.isClickPossible && pointer.button == 0 && !IsCovered(under);
    if (m_Iteraction == ButtonInteraction::HoldToToggleAutoplay) {
        if (m_HoldTriggered)
            return; // it goes on looking pressed while it clicks by itself
        if (m_AutoplayEnabled)
            ToggleAutoplay();
        else if (isClick && IsMeantFor(*this, pointer))
            click();
        PressScaleEffect(false);
        Release();
        return;
    }

    m_Autorepeats = 0;
    eng::stop(m_Pressed);
    PressScaleEffect(false);
    if (!isClick || !IsMeantFor(*this, pointer))
        return;
    const eng::Handle<GuiButton> alive(this);
    const bool hasSounded
        = m_Iteraction == ButtonInteraction::OnPress || m_Iteraction == ButtonInteraction::OnPressAutorepeat;
    if (!hasSounded && IsAbove(pointer.under.get()))
        PlayClickSound();
    if (m_Iteraction == ButtonInteraction::OnReleaseIgnorePress) {
        eng::run(*this, PressForAMoment());
        click();
        return;
    }
    click();
    if (alive)
        Release();
}

void GuiButton::submitted(eng::PointerData&)
{
    if (IsLocked() || !isUsable())
        return;
    PlayClickSound();
    click();
}

void GuiButton::CancelPointerPress(eng::PointerData& pointer)
{
    eng::stop(m_Pressed);
    eng::stop(m_HoldRoutine);
    m_HoldTriggered = false;
    m_Autorepeats = 0;
    Button::pointerUp(pointer);
    PressScaleEffect(false);
}

eng::Routine GuiButton::Press()
{
    PlayClickSound();
    click();
    m_Autorepeats = 0;
    if (m_Iteraction != ButtonInteraction::OnPressAutorepeat)
        co_return;
    co_await eng::realSeconds(Or(m_AutorepeatDelayOverride, AutorepeatDelay));
    while (isUsable() && isPressed()) {
        click();
        ++m_Autorepeats;
        co_await eng::realSeconds(m_Autorepeats <= AutorepeatFastLimit
                ? Or(m_AutorepeatIntervalOverride, AutorepeatInterval)
                : Or(m_AutorepeatFastIntervalOverride, AutorepeatFastInterval));
    }
}

bool GuiButton::FastAutorepeatActive() const
{
    return m_Autorepeats > AutorepeatFastLimit && eng::Routines::current().isRunning(m_Pressed);
}

// --- autoplay

eng::Routine GuiButton::Hold()
{
    co_await eng::realSeconds(AutorepeatToggleInterval);
    if (!isUsable() || !isPressed())
        co_return;
    m_HoldTriggered = true;
    ToggleAutoplay();
}

void GuiButton::StartAutoplay()
{
    if (!m_AutoplayEnabled)
        ToggleAutoplay();
}

void GuiButton::StopAutoplay()
{
    if (!m_AutoplayEnabled)
        return;
    ToggleAutoplay();
    PressScaleEffect(false);
}

void GuiButton::ToggleAutoplay()
{
    m_AutoplayEnabled = !m_AutoplayEnabled;
    eng::stop(m_AutoplayRoutine);
    PlayClickSound();
    if (m_AutoplayEnabled)
        m_AutoplayRoutine = eng::run(*this, Autoplay());
    if (m_StopAutoplayButton)
        m_StopAutoplayButton->object().setActive(m_AutoplayEnabled);
}

eng::Routine GuiButton::Autoplay()
{
    while (m_AutoplayEnabled) {
        if (isUsable())
            clicked.tell(); // no finger's: others may tap at the same moment
        co_await eng::realSeconds(AutorepeatInterval);
    }
}

// --- the look

eng::Routine GuiButton::PressForAMoment()
{
    PressScaleEffect(true);
    co_await eng::realSeconds(AutorepeatInterval);
    PressScaleEffect(false);
}

eng::Object& GuiButton::ScaledObject() const
{
    return m_ScaledTransform ? *m_ScaledTransform : object();
}

void GuiButton::PressScaleEffect(bool activate)
{
    if (!m_UsePressScaleEffect)
        return;
    if (activate && m_InitScaleSetup == InitScaleSetup::FromTransformOnScale)
        m_InitScale = ScaledObject().localScale();
    ScaledObject().setLocalScale(m_InitScale * (activate ? m_PressScale : 1));
}

void GuiButton::start()
{
    if (m_StopAutoplayButton) {
        m_StopAutoplayButton->clicked.clear();
        m_StopAutoplayButton->clicked.add({this, &GuiButton::StopAutoplay});
    }
}

void GuiButton::enabled()
{
    Button::enabled();
    if (m_InitScaleSetup == InitScaleSetup::VectorOne)
        m_InitScale = eng::Vec3(1);
    else if (m_InitScaleSetup == InitScaleSetup::FromTransformOnStart)
        m_InitScale = ScaledObject().localScale();
    m_AutoplayEnabled = false; // its routine has ended with the button
}

void GuiButton::disabled()
{
    Button::disabled();
    PressScaleEffect(false);
}

} // namespace Corvane
