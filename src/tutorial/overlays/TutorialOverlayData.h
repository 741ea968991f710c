#pragma once

#include "core/Locatable.h"
#include "engine/assets/AssetRef.h"
#include "engine/ui/Rectangle.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// How a step waits for the player.
ENUMERATION(StepMode, WaitForClick, TimeOut,
    Manual, // not at all: the overlay stays until the next one
    WaitForClickOrTimeOut)

/// What a step hands to its overlay.
struct TutorialOverlayData final : Locatable {
    StepMode Mode = StepMode::WaitForClick;
    std::vector<eng::Handle<eng::Rectangle>> Targets; // elements of the screen below; often one or none
    std::vector<LocalizedTermId> Texts;
    eng::AssetAddress Picture; // of what is new; may be none

    bool WaitsForClick() const
    {
        return Mode == StepMode::WaitForClick || Mode == StepMode::WaitForClickOrTimeOut;
    }
    bool HasTimeOut() const { return Mode == StepMode::TimeOut || Mode == StepMode::WaitForClickOrTimeOut; }
};

} // namespace Corvane
