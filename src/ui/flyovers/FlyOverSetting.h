#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A kind of short text that pops up: damage numbers, small messages.
class FlyOverSetting final : public SettingObject {
    DESCRIBED(FlyOverSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, m_ObjectAsset); // a template with a FlyOverObject
    FIELD(eng::Vec3, InitialScale) = eng::Vec3(1);
    FIELD(int, m_CacheAllocationCount) = 4; // made ahead
};

class FlyOverSettingCollection final : public SettingsCollection<FlyOverSetting> {
    DESCRIBED(FlyOverSettingCollection, SettingsCollection<FlyOverSetting>)
public:
    FIELD(FlyOverSettingId, EnemyHit);
    FIELD(FlyOverSettingId, EnemyHitDefenseProperty); // on its shield; none: as without one
    FIELD(FlyOverSettingId, TrapHit);
    FIELD(FlyOverSettingId, InfoPopupUI);
};

} // namespace Corvane
