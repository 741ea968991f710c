#include "device/ISoundService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

ENUMERATION(UIPlayOnAction, CustomEvent, OnShow, OnEnable)

/// Plays a sound when its screen comes on top, or when its part of that screen is switched on.
class UISoundPlayer final : public ScreenWidget {
    DESCRIBED(UISoundPlayer, ScreenWidget)
    FIELD(AudioActionSettingsId, m_Action);
    FIELD(UIPlayOnAction, m_PlayOnEvent) = UIPlayOnAction::OnShow;
    BINDABLE(Play)
    bool m_ScreenIsVisible = false; // and on top

    void Play() { ISoundService::PlayNow(m_Action, SoundOf::Interface); }

    void OnShow(bool isOnTop) override
    {
        m_ScreenIsVisible = isOnTop;
        const bool isDue = m_PlayOnEvent == UIPlayOnAction::OnShow
            || (m_PlayOnEvent == UIPlayOnAction::OnEnable && isRunning());
        if (isOnTop && isDue)
            Play();
    }
    void OnHide(bool, bool) override { m_ScreenIsVisible = false; }
    void enabled() override
    {
        if (m_ScreenIsVisible && m_PlayOnEvent == UIPlayOnAction::OnEnable)
            Play();
    }
};

} // namespace Corvane
