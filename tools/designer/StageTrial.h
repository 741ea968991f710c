#pragma once

#include "abilities/bonus/ICardForecast.h"

#include <vector>

namespace Corvane {

/// What a card had promised players who have come to some stage of the campaign, and what it did there. Both
/// in the unit of the promise.
struct StageTrial {
    int Card; // its place among all
    int Stage; // from 1
    CardPromiseKind Promise;
    double Promised, Did;
};

/// Fights the stage with and without each card that it may offer. The other cards are the same both times:
/// chance picks them.
std::vector<StageTrial> TryCardsInStage(int stage, uint32_t seed);

} // namespace Corvane
