#pragma once

#include "engine/tasks/PerEngine.h"
#include "engine/tasks/Routine.h"
#include "engine/ui/Button.h"
#include "settings/GuidReference.h"

namespace Corvane {

ENUMERATION(ButtonInteraction, OnPress, OnPressAutorepeat, // clicks again and again while it is held
    OnRelease, OnReleaseIgnorePress, // shrinks for a moment after the click only
    HoldToToggleAutoplay) // a long press lets it click by itself until the next tap

ENUMERATION(InitScaleSetup, VectorOne, FromTransformOnStart, FromTransformOnScale, Serialized)

/// The game's button. Clicks that come too soon after another one are dropped, on this or any other button,
/// so that two fingers can't buy twice. It works in real time, also while the game is paused. A disabled one
/// shakes, so that players see it was no mistap.
class GuiButton : public eng::Button {
    DESCRIBED(GuiButton, eng::Button)
    FIELD(AudioActionSettingsId, m_ClickSoundAction);
    FIELD(eng::Handle<eng::Object>, m_ScaledTransform); // what shrinks while it's pressed; none: the button
    FIELD(ButtonInteraction, m_Iteraction) = ButtonInteraction::OnRelease;
    FIELD(InitScaleSetup, m_InitScaleSetup) = InitScaleSetup::Serialized;
    FIELD(eng::Vec3, m_InitScale) = eng::Vec3(1);
    FIELD(float, m_PressScale) = 0.93f;
    FIELD(bool, m_UsePressScaleEffect) = true;
    FIELD(bool, m_UseGlobalDelay) = true; // waits for other buttons' clicks too
    FIELD(float, m_AutorepeatDelayOverride) = -1; // real seconds; 0 or less: the common ones
    FIELD(float, m_AutorepeatIntervalOverride) = -1;
    FIELD(float, m_AutorepeatFastIntervalOverride) = -1;
    FIELD(eng::Handle<eng::Button>, m_StopAutoplayButton);

public:
    void AddListener(const eng::Callback<>& listener) { clicked.add(listener); }
    void RemoveListener(const eng::Callback<>& listener) { clicked.remove(listener); }
    void SetListener(const eng::Callback<>& listener); // in place of all others
    eng::Notice<> Released; // after the clicks, when the finger leaves
    BINDABLE(Released)
    eng::Notice<> Refused; // a tap while it is disabled: the time to tell why

    /// No button clicks for as long as a double tap takes: where the one under the finger means something
    /// else now, or one of the same name has come in its place.
    static void Rest();
    /// For other things that go when they are tapped: a second tap isn't meant for the button below.
    static void Remember(const eng::Object& tapped, const eng::PointerData& pointer);
    bool HasJustClicked() const; // perhaps it is disabled by now
    bool AutoplayActive() const { return m_AutoplayEnabled; }
    bool FastAutorepeatActive() const;
    void StartAutoplay();
    void StopAutoplay();
    void CancelPointerPress(eng::PointerData& pointer); // no listener hears of it

    /// The pointer's id where the game itself presses, as the player has agreed to.
    static constexpr int64_t NoFinger = -1;
    /// While set, all other buttons do nothing: the tutorial leads the player's finger.
    static eng::Handle<eng::Object> EnabledTransform;

    void pointerDown(eng::PointerData& pointer) override;
    void pointerUp(eng::PointerData& pointer) override;
    void pointerClicked(eng::PointerData&) override { } // decided when the finger leaves
    void submitted(eng::PointerData& pointer) override;

    /// Whether it takes taps anywhere on its screen. Who taps once too often means no other button then.
    virtual bool IsCurtain() const { return false; }

protected:
    void start() override;
    void enabled() override;
    void disabled() override;
    void click() override; // unless it's too soon

private:
    bool IsLocked() const { return EnabledTransform && EnabledTransform != &object(); }
    void Release();
    void Refuse();
    void PlayClickSound() const;
    bool IsAbove(const eng::Object* part) const; // or is it itself
    bool IsCovered(const eng::Object* under) const; // by another screen, or by what blocks the input
    void ToggleAutoplay();
    void PressScaleEffect(bool activate);
    eng::Object& ScaledObject() const;
    eng::Routine Press();
    eng::Routine Hold();
    eng::Routine Autoplay();
    eng::Routine PressForAMoment();

    eng::RoutineId m_Pressed, m_HoldRoutine, m_AutoplayRoutine;
    int m_Autorepeats = 0; // of this press
    double m_BlockedUntil = 0, m_ReleaseBlockedUntil = 0; // real time
    bool m_AutoplayEnabled = false;
    bool m_HoldTriggered = false;
    static eng::PerEngine<double> s_BlockedUntil, s_ReleaseBlockedUntil; // of all buttons
};

} // namespace Corvane
