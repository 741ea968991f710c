/*
 * Turns taps and switching on into calls of the sound service. Each handler compares its own event
 * with the chosen one, and the sound goes out through Start, which remembers its id for disabled.
 */
#include "device/ISoundService.h"
#include "engine/ui/PointerHandlers.h"

namespace Corvane {

// No handler asks for CustomEvent: then it sounds only when something calls Play.
ENUMERATION(PlayOnAction, CustomEvent, ClickDown, ClickUp, OnEnable)

/// Plays a sound when its object is tapped or switched on: for effects, and for controls that aren't a
/// GuiButton.
class SoundPlayer final : public eng::Component,
                          public eng::PointerDownHandler,
                          public eng::PointerClickHandler {
    DESCRIBED(SoundPlayer, eng::Component)
    FIELD(AudioActionSettingsId, m_Action);
    FIELD(PlayOnAction, m_PlayOnEvent) = PlayOnAction::ClickDown;
    FIELD(bool, m_StopOnDisable) = false; // what OnEnable began
    BINDABLE(Play)
    SoundId m_Playing;

    void Play() { Start(SoundOf::Interface); }
    // A new start overwrites the id, so only the latest sound can be stopped.
    void Start(SoundOf of) { m_Playing = ISoundService::PlayNow(m_Action, of); }

    void enabled() override
    {
        // As part of the game it stands while the game is paused; taps count as interface and go
        // on.
        if (m_PlayOnEvent == PlayOnAction::OnEnable)
            Start(SoundOf::Game);
    }
    void disabled() override
    {
        if (m_PlayOnEvent == PlayOnAction::OnEnable && m_StopOnDisable && ISoundService::Current)
            ISoundService::Current->Stop(m_Playing);
    }
    void pointerDown(eng::PointerData&) override
    {
        if (m_PlayOnEvent == PlayOnAction::ClickDown)
            Play();
    }
    void pointerClicked(eng::PointerData&) override
    {
        if (m_PlayOnEvent == PlayOnAction::ClickUp)
            Play();
    }
};

} // namespace Corvane
