/*
 * Writes name, phase and health as a headline, then one line for each state pair, every line
 * ending in a newline.
 */
#include "core/ServiceDiagnosticsSnapshot.h"

namespace Corvane {

std::string ServiceDiagnosticsSnapshot::ToString() const
{
    std::string text = ServiceName + ":" + Phase + ":" + Health + "\n";
    for (const auto& [key, value] : State)
        text += "{" + key + ":" + value + "}\n";
    return text;
}

} // namespace Corvane
