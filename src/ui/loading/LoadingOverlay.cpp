#include "ui/loading/LoadingOverlay.h"

#include "engine/ui/Tweens.h"

namespace Corvane {

eng::Task<> LoadingOverlay::Fade(float alpha, float seconds)
{
    return eng::tween::alpha(*m_CanvasGroup, alpha, static_cast<double>(seconds))
        .ease(eng::Ease::OutExpo)
        .on(eng::Clock::Real)
        .ended();
}

eng::Task<> LoadingOverlay::Show()
{
    if (!object().isOn())
        m_CanvasGroup->setAlpha(0);
    object().setActive(true);
    co_await Fade(1, m_FadeInTime);
}

eng::Task<> LoadingOverlay::Hide()
{
    if (!object().isOn())
        co_return;
    const eng::Handle<LoadingOverlay> self(this);
    co_await Fade(0, m_FadeOutTime);
    if (self)
        object().setActive(false);
}

} // namespace Corvane
