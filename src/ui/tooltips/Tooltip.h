#pragma once

#include "ui/tooltips/TooltipScreenSceneryData.h"

namespace Corvane {

class IContext;

/// Answers "what is this?" in a small panel beside it. Any tap closes the panel. Widgets that explain
/// themselves are ExplainedWidgets; templates put a TooltipButtonWidget on whatever has no widget of its own.
void ShowTooltip(IContext& context, TooltipScreenSceneryData told);

} // namespace Corvane
