#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// A wall that players can own.
class WallSkinSetting final : public SettingObject {
    DESCRIBED(WallSkinSetting, SettingObject)
public:
    FIELD(bool, m_DefaultEquip) = false; // new players have it
    FIELD(AttributeAgentSetting, AttributeData); // at level 1
};

class WallSkinSettingCollection final : public SettingsCollection<WallSkinSetting> {
    DESCRIBED(WallSkinSettingCollection, SettingsCollection<WallSkinSetting>)
};

} // namespace Corvane
