#pragma once

#include "ui/tooltips/TooltipScreenSceneryData.h"

namespace Corvane {

class IContext;

/// Answers "what is this?" in a small panel beside it. Any tap closes the panel.
void ShowTooltip(IContext& context, TooltipScreenSceneryData told);

/// Whether a tap on the object already presses a button: that has the first word.
bool LiesOnButton(const eng::Object& object);

} // namespace Corvane
