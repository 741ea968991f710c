#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Whose card a screen is to show: of a hero, a weapon or a trap.
struct CardItem final : Locatable {
    explicit CardItem(UnitSettingId unit)
        : Unit(std::move(unit))
    {
    }
    UnitSettingId Unit;
};

} // namespace Corvane
