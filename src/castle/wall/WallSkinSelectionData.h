#pragma once

#include "castle/CastleIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// The wall whose skills are shown.
struct WallSkinSelectionData : Locatable {
    explicit WallSkinSelectionData(WallSkinSettingsId skin)
        : Skin(std::move(skin))
    {
    }
    WallSkinSettingsId Skin;
};

} // namespace Corvane
