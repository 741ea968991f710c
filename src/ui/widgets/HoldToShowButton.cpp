#include "engine/ui/Button.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows something as long as its button is held.
class HoldToShowButton final : public ScreenWidget {
    DESCRIBED(HoldToShowButton, ScreenWidget)
    FIELD(eng::Handle<eng::Button>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Target);

    void OnUpdate(float, bool) override { m_Target->setActive(m_Button->isPressed()); }
    void OnHide(bool, bool) override { m_Target->setActive(false); }
};

} // namespace Corvane
