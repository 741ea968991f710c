#pragma once

#include "core/Lifecycle.h"
#include "engine/ui/Button.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A button that does one thing without code in its screen. It rests until that is done, and a little longer:
/// an impatient second tap does nothing.
class ActionButtonWidget : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ActionButtonWidget, ScreenWidget)
protected:
    FIELD(eng::Handle<eng::Button>, m_Button);
    FIELD(int, m_ButtonInactiveMilliseconds) = 300;

    void Initialize(IContext& context) override;
    virtual eng::Task<> Act() = 0;
    virtual void OnRested() { m_Button->setInteractable(true); }

private:
    void OnClicked() { eng::detach(Run()); }
    eng::Task<> Run();
};

} // namespace Corvane
