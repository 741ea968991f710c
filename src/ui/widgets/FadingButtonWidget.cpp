#include "engine/tasks/Time.h"
#include "engine/ui/Group.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Players can look behind a panel as long as they hold this button.
class FadingButtonWidget final : public ScreenWidget {
    DESCRIBED(FadingButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Faded); // all but the button
    FIELD(float, m_FadeInTime) = 0.25f; // real seconds
    FIELD(float, m_FadeOutTime) = 0.25f;
    float m_Alpha = 1;

    void OnUpdate(float, bool) override
    {
        const bool isHeld = m_Button->isPressed();
        if (isHeld || m_Alpha < 1)
            Fade(m_Alpha + eng::realFrameTime() / (isHeld ? -m_FadeOutTime : m_FadeInTime), isHeld);
    }
    void OnHide(bool, bool) override { Fade(1, false); }

    void Fade(float alpha, bool isHeld)
    {
        m_Alpha = std::clamp(alpha, 0.f, 1.f);
        for (const eng::Handle<eng::Object>& part : m_Faded) {
            auto& group = part->getOrAdd<eng::Group>();
            group.setAlpha(m_Alpha);
            group.setTakesPointers(!isHeld); // nobody buys what he doesn't see
        }
    }
};

} // namespace Corvane
