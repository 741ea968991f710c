#pragma once

#include "castle/buildings/BuildingIds.h"
#include "engine/data/DateTime.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// What a building makes piece by piece.
class ResourcesSetting final : public SettingObject {
    DESCRIBED(ResourcesSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(InventoryItemCreateData, m_Resource); // what the player gets for a piece
    FIELD(bool, m_DoesSpoil) = false;
    FIELD(eng::TimeSpan, m_DeleteTime); // a finished piece that spoils waits so long
    FIELD(LocalizedTermId, m_Description);
};

class ResourcesSettingCollection final : public SettingsCollection<ResourcesSetting> {
    DESCRIBED(ResourcesSettingCollection, SettingsCollection<ResourcesSetting>)
};

} // namespace Corvane
