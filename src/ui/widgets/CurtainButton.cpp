#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Whatever lies under everything else on a screen, where a tap closes it or goes on. One that has closed an
/// explanation was meant for nothing more.
class CurtainButton final : public GuiButton {
    DESCRIBED(CurtainButton, GuiButton)
    bool IsCurtain() const override { return true; }
    void pointerDown(eng::PointerData& pointer) override
    {
        if (pointer.isPassedOn)
            pointer.isClickPossible = false;
        else
            GuiButton::pointerDown(pointer);
    }
};

} // namespace Corvane
