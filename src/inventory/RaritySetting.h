#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Palette.h"
#include "inventory/InventoryIds.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

class RaritySetting : public SettingObject {
    DESCRIBED(RaritySetting, SettingObject)
public:
    FIELD(LocalizedTermId, RarityName);
    FIELD(eng::Colour, Color);
    FIELD(eng::Hue, Hue); // of the palette: the tones of its cards and slots
    FIELD(eng::AssetAddress, MainIcon);
    FIELD(int, SortOrder) = 1;
};

using RaritySettingId = SettingsID<RaritySetting>;

} // namespace Corvane
