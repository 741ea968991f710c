#include "core/Lifecycle.h"
#include "engine/input/Input.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Group.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Players can look behind a panel: as long as they hold this button, or from a tap on it to the next one
/// anywhere.
class FadingButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(FadingButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Faded); // all but the button
    FIELD(float, m_FadeInTime) = 0.25f; // real seconds
    FIELD(float, m_FadeOutTime) = 0.25f;
    FIELD(float, m_TapTime) = 0.35f; // the longest; who holds the button longer has seen enough
    float m_Alpha = 1, m_HeldTime = 0;
    bool m_StaysOpen = false, m_WasTapped = false; // since the last frame

    void Initialize(IContext&) override { m_Button->SetListener({this, &FadingButtonWidget::OnTap}); }
    void OnTap()
    {
        m_StaysOpen = !m_StaysOpen && m_HeldTime <= m_TapTime;
        m_WasTapped = true;
    }
    void OnUpdate(float, bool) override
    {
        const bool isHeld = m_Button->isPressed();
        m_HeldTime = isHeld ? m_HeldTime + eng::realFrameTime() : 0;
        if (!std::exchange(m_WasTapped, false) && !isHeld && eng::Input::current().wasPressed()
            && std::exchange(m_StaysOpen, false))
            GuiButton::Rest(); // what comes back under the finger wasn't meant
        const bool isLooking = isHeld || m_StaysOpen;
        if (isLooking || m_Alpha < 1)
            Fade(m_Alpha + eng::realFrameTime() / (isLooking ? -m_FadeOutTime : m_FadeInTime));
    }
    void OnHide(bool, bool) override
    {
        m_StaysOpen = false;
        Fade(1);
    }

    void Fade(float alpha)
    {
        constexpr float Seen = 0.5f; // nobody buys what he doesn't see, nor what has only begun to come back
        m_Alpha = std::clamp(alpha, 0.f, 1.f);
        for (const eng::Handle<eng::Object>& part : m_Faded) {
            auto& group = part->getOrAdd<eng::Group>();
            group.setAlpha(m_Alpha);
            group.setTakesPointers(m_Alpha > Seen);
        }
    }
};

} // namespace Corvane
