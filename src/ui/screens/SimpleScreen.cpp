/*
 * Fades the canvas group by tweening its alpha; each task ends with its tween, or at once when
 * that fade is disabled.
 */
#include "ui/screens/SimpleScreen.h"

#include "engine/ui/Tweens.h"

namespace Corvane {

namespace {

eng::Task<> Fade(eng::Group& group, float to, float seconds, bool inRealTime)
{
    return eng::tween::alpha(group, to, static_cast<double>(seconds))
        .ease(eng::Ease::OutExpo)
        .on(inRealTime ? eng::Clock::Real : eng::Clock::Game)
        .ended();
}

} // namespace

eng::Task<> SimpleScreen::OnFadeIn()
{
    if (!m_EnableFadeIn)
        return eng::finished();
    // Sets a known start whatever alpha was left behind; the fade-out starts from the alpha it
    // finds.
    m_CanvasGroup->setAlpha(0);
    return Fade(*m_CanvasGroup, 1, m_FadeInTime, m_TimeScaleIndependentFade);
}

eng::Task<> SimpleScreen::OnFadeOut()
{
    if (!m_EnableFadeOut)
        return eng::finished();
    return Fade(*m_CanvasGroup, 0, m_FadeOutTime, m_TimeScaleIndependentFade);
}

} // namespace Corvane
