#pragma once

#include "engine/ui/PointerHandlers.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/tooltips/TooltipScreenSceneryData.h"

namespace Corvane {

/// Tells what it is when players touch it: an icon, a number, a word. On a button it keeps quiet, since that
/// has the first word, unless it takes presses itself.
class ExplainedWidget : public ScreenWidget, public eng::PointerClickHandler {
    DESCRIBED(ExplainedWidget, ScreenWidget)
public:
    void pointerClicked(eng::PointerData& pointer) override;
    void ShowExplanation();

protected:
    virtual TooltipScreenSceneryData Explain() const = 0; // an empty answer shows nothing
    virtual void Tell(TooltipScreenSceneryData told);
};

} // namespace Corvane
