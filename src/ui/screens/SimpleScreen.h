#pragma once

#include "ui/screens/ScreenView.h"

namespace Corvane {

/// Fades in and out as a whole.
class SimpleScreen : public ScreenView {
    DESCRIBED(SimpleScreen, ScreenView)
protected:
    FIELD(bool, m_EnableFadeIn) = true;
    FIELD(float, m_FadeInTime) = 0.3f; // seconds
    FIELD(bool, m_EnableFadeOut) = true;
    FIELD(float, m_FadeOutTime) = 0.14f;
    FIELD(bool, m_TimeScaleIndependentFade) = true;

    eng::Task<> OnFadeIn() override;
    eng::Task<> OnFadeOut() override;
};

} // namespace Corvane
