#include "ui/tooltips/TooltipButtonWidget.h"

namespace Corvane {

/// For a mark on a button: touching the mark explains it, and doesn't press the button.
class TooltipMarkWidget final : public TooltipButtonWidget, public eng::PointerDownHandler {
    DESCRIBED(TooltipMarkWidget, TooltipButtonWidget)
    void pointerDown(eng::PointerData&) override { }
};

} // namespace Corvane
