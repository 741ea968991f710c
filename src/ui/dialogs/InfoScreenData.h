#pragma once

#include "core/Locatable.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// What the scenery `InfoScreen` tells the player.
struct InfoScreenData final : Locatable {
    explicit InfoScreenData(LocalizedTermId term)
        : Term(std::move(term))
    {
    }
    LocalizedTermId Term;
};

} // namespace Corvane
