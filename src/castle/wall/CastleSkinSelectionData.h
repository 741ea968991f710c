#pragma once

#include "castle/CastleIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// The look of the castle that the list of them opens with.
struct CastleSkinSelectionData : Locatable {
    explicit CastleSkinSelectionData(CastleSkinSettingsId skin)
        : Skin(std::move(skin))
    {
    }
    CastleSkinSettingsId Skin;
};

} // namespace Corvane
