/*
 * Describes elements as data: an entry has a text, an icon and a place in the order, and the
 * collection also names six particular elements by id.
 */
#pragma once

#include "abilities/AbilityIds.h"
#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

class ElementSetting final : public SettingObject {
    DESCRIBED(ElementSetting, SettingObject)
public:
    FIELD(LocalizedTermId, Description);
    // May be empty: ElementWidget then stays hidden, even if the element itself is valid.
    FIELD(eng::AssetAddress, Icon);
    FIELD(int, SortOrder) = 0;
};

class ElementSettingCollection final : public SettingsCollection<ElementSetting> {
    DESCRIBED(ElementSettingCollection, SettingsCollection<ElementSetting>)
public:
    FIELD(ElementSettingId, m_MetalSettingId);
    FIELD(ElementSettingId, m_DarkSettingId);
    FIELD(ElementSettingId, m_FireSettingId);
    FIELD(ElementSettingId, m_IceSettingId);
    FIELD(ElementSettingId, m_LightSettingId);
    FIELD(ElementSettingId, m_NatureSettingId);
};

} // namespace Corvane
