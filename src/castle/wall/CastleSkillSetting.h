#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// What the castle teaches the player's side. Skills start at level 0 and have no highest one.
class CastleSkillSetting final : public SettingObject {
    DESCRIBED(CastleSkillSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(int, m_UnlockLevel) = 0; // of the castle
    FIELD(ItemAttribute, Attributes);
    FIELD(ItemList, Price); // of each next level; the last one goes on

    const InventoryItemCreateData& GetPrice(int level) const // throws without prices
    {
        return Price.at(
            static_cast<size_t>(std::clamp(level, 0, std::max(static_cast<int>(Price.size()) - 1, 0))));
    }
};

class CastleSkillSettingCollection final : public SettingsCollection<CastleSkillSetting> {
    DESCRIBED(CastleSkillSettingCollection, SettingsCollection<CastleSkillSetting>)
};

} // namespace Corvane
