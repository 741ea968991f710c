/*
 * Names a control's states and how a change of them is shown.
 */
#pragma once

namespace eng {

enum class ControlState { Normal, Pressed, Disabled };
enum class Showing { Animated, AtOnce };

} // namespace eng
