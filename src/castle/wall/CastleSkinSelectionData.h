#pragma once

#include "castle/CastleIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// The look of the castle that the list of them opens with.
struct CastleSkinSelectionData : Locatable {
    explicit CastleSkinSelectionData(CastleSkinSettingsId skin, bool isFromEvent = false)
        : Skin(std::move(skin))
        , IsFromEvent(isFromEvent)
    {
    }
    CastleSkinSettingsId Skin;
    bool IsFromEvent; // the screen below is its live event
};

} // namespace Corvane
