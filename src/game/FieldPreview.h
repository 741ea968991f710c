#pragma once

namespace Corvane {

/// Enemies that walk to the castle wall, and a panel that sets their speed.
void ShowFieldPreview();

} // namespace Corvane
