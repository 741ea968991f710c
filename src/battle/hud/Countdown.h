#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

namespace Corvane {

/// The whole seconds on a clock that runs down. Those that come at once, say with a new wave, wait until the
/// player has seen them come.
struct Countdown {
    int Shown = -1; // -1: it hasn't begun
    int Gained = 0; // not yet shown

    /// True when the clock shows another second than before.
    bool Advance(float left)
    {
        const int seconds = std::max(static_cast<int>(std::ceil(left)), 0);
        if (Shown >= 0 && seconds - Gained > Shown + 1)
            Gained = seconds - Shown;
        return std::exchange(Shown, seconds - Gained) != Shown;
    }
    void AddGain() { Shown += std::exchange(Gained, 0); }
};

} // namespace Corvane
