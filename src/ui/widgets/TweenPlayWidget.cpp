#include "engine/motion/TweenPlayer.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

ENUMERATION(TweenOnEnable, None, Play, Restart, RestartFromSpawnPoint)
ENUMERATION(TweenOnDisable, None, Pause, Rewind, Kill, KillAndComplete, DestroyGameObject)

/// Plays a tween with its screen: a TweenPlayer by itself starts whenever its object is switched on, so also
/// when what covered the screen has gone.
class TweenPlayWidget final : public ScreenWidget {
    DESCRIBED(TweenPlayWidget, ScreenWidget)
    FIELD(eng::Handle<eng::TweenPlayer>, m_TWC); // one that doesn't play by itself
    FIELD(bool, OnlyFadeIn) = true; // when the screen is opened; otherwise at each showing
    FIELD(TweenOnEnable, onEnableBehaviour) = TweenOnEnable::Restart;
    FIELD(TweenOnDisable, onDisableBehaviour) = TweenOnDisable::None;
    bool m_HasPlayed = false; // since it was opened

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_HasPlayed = false;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        if (!OnlyFadeIn)
            Start();
    }
    eng::Task<> OnFadeIn() override
    {
        if (OnlyFadeIn && !std::exchange(m_HasPlayed, true))
            Start();
        return eng::finished();
    }
    void Start()
    {
        if (onEnableBehaviour == TweenOnEnable::None)
            return;
        if (onEnableBehaviour == TweenOnEnable::RestartFromSpawnPoint)
            m_TWC->recreate(); // it may stand elsewhere now
        if (onEnableBehaviour == TweenOnEnable::Play)
            m_TWC->tween().play();
        else
            m_TWC->tween().restart();
    }

    void OnHide(bool, bool) override
    {
        switch (onDisableBehaviour) {
        case TweenOnDisable::None:
            return;
        case TweenOnDisable::Pause:
            m_TWC->tween().pause();
            return;
        case TweenOnDisable::Rewind:
            m_TWC->tween().rewind();
            return;
        case TweenOnDisable::KillAndComplete:
            m_TWC->tween().complete();
            [[fallthrough]];
        case TweenOnDisable::Kill:
            m_TWC->recreate();
            return;
        case TweenOnDisable::DestroyGameObject:
            eng::destroy(&object());
        }
    }
};

} // namespace Corvane
