/*
 * Fades the group's alpha to 1 as the screen comes and to 0 as it goes. Both ways return tasks
 * that last through the delays and the fade, so whoever awaits them waits for the whole. The
 * running tween is kept in m_Fade, so that hiding can stop it.
 */
#include "engine/tasks/Wait.h"
#include "engine/ui/Tweens.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Fades a part of a screen in and out, after the others if it waits first.
class FadeGroupWidget final : public ScreenWidget {
    DESCRIBED(FadeGroupWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    FIELD(bool, m_EnableFadeInDelay) = false;
    FIELD(float, m_FadeInDelayTime) = 0.3f; // real seconds, hidden
    FIELD(bool, m_EnableFadeIn) = true;
    FIELD(bool, m_EnableFirstFadeIn) = true; // or it is there at once the first time
    FIELD(float, m_FadeInTime) = 0.4f; // seconds
    FIELD(bool, m_EnableFadeOut) = true;
    FIELD(float, m_FadeOutTime) = 0.2f;
    FIELD(bool, m_EnableFadeOutDelay) = false;
    FIELD(float, m_FadeOutDelayTime) = 0.3f; // real seconds, after the fade
    FIELD(bool, m_TimeScaleIndependent) = true;
    eng::Tween m_Fade;
    bool m_HasFadedIn = false;

    eng::Task<> Fade(float to, float seconds)
    {
        m_Fade = eng::tween::alpha(*m_CanvasGroup, to, static_cast<double>(seconds));
        m_Fade.ease(eng::Ease::OutExpo).on(m_TimeScaleIndependent ? eng::Clock::Real : eng::Clock::Game);
        // Ends with the tween, which lets the callers put a delay after the fade.
        return m_Fade.ended();
    }

    bool CanFade(const char* way) const
    {
        if (isRunning())
            return true;
        eng::logError(
            std::string("NotABug: ") + way + ": FadeGroupWidget is not visible, so it will be skipped!",
            this);
        return false;
    }

    eng::Task<> OnFadeIn() override
    {
        if (!CanFade("FadeIn"))
            co_return;
        // Alpha goes to 0 before the wait, or the group would be seen and then vanish. With the
        // default times, delay and fade take 0.3 + 0.4 = 0.7 seconds.
        if (m_EnableFadeInDelay) {
            m_CanvasGroup->setAlpha(0);
            co_await eng::delay(m_FadeInDelayTime, eng::Clock::Real, eng::life(*this));
        }
        // The exchange gives false the first time, so m_EnableFirstFadeIn decides then; later it
        // gives true, and that setting no longer matters.
        if (m_EnableFadeIn && (std::exchange(m_HasFadedIn, true) || m_EnableFirstFadeIn)) {
            m_CanvasGroup->setAlpha(0);
            co_await Fade(1, m_FadeInTime);
        }
    }

    eng::Task<> OnFadeOut() override
    {
        if (!CanFade("FadeOut"))
            co_return;
        if (m_EnableFadeOut)
            co_await Fade(0, m_FadeOutTime);
        if (m_EnableFadeOutDelay)
            co_await eng::delay(m_FadeOutDelayTime, eng::Clock::Real, eng::life(*this));
    }

    // A fade cut short must not go on changing the alpha of a hidden screen.
    void OnHide(bool, bool) override { m_Fade.kill(); }
};

} // namespace Corvane
