#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "battle/BattleIds.h"
#include "castle/CastleIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

struct WallSkillTierSetup {
    DESCRIBED(WallSkillTierSetup)
    FIELD(bool, m_UWA) = false; // the attributes are the wall's own, instead of the group's
    FIELD(AttributeGroupId, AttrGroupId);
    FIELD(ItemAttributes, m_Attributes);
};

/// An attack that the wall makes by itself.
struct WallAttackSetup {
    DESCRIBED(WallAttackSetup)
    FIELD(AttackActionSettingId, AttackActionId);

    WallSkillSettingId SkillId; // whose attack it is
};

/// What walls learn as they grow. Skills are at level 1 from the start.
class WallSkillSetting final : public SettingObject {
    DESCRIBED(WallSkillSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(LocalizedTermId, m_SkillName);
    FIELD(LocalizedTermId, m_SkillDescription); // one placeholder for each attribute
    FIELD(LocalizedTermId, m_ValueText); // the same in short, for its tile
    FIELD(eng::AssetAddress, m_ValueIcon); // ... beside it
    FIELD(int, m_UnlockLevel) = 0; // of the wall
    FIELD(ItemList, Price); // of each next level; the last one goes on
    FIELD(std::vector<WallSkillTierSetup>, m_Tiers); // one for each level
    FIELD(bool, m_HasAttack) = false;
    FIELD(WallAttackSetup, m_AttackSetup);

    bool IsSkillUnlocked(int wallLevel) const { return wallLevel >= m_UnlockLevel; }
    int GetSkillMaxLevel() const { return static_cast<int>(m_Tiers.size()); }
    const InventoryItemCreateData& GetPrice(int level) const; // to the next one; throws without prices
    const WallSkillTierSetup& GetItemAttributeSetup(int level) const; // throws without tiers
};

class WallSkillSettingCollection final : public SettingsCollection<WallSkillSetting> {
    DESCRIBED(WallSkillSettingCollection, SettingsCollection<WallSkillSetting>)
};

} // namespace Corvane
