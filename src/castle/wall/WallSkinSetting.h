#pragma once

#include "abilities/attributes/AttributeUpgrades.h"
#include "abilities/buffs/BuffSetup.h"
#include "battle/agents/wall/WallPowers.h"
#include "cards/CardIds.h"
#include "castle/wall/WallSkillSetting.h"
#include "ui/UiIds.h"

namespace Corvane {

/// What each level of the wall adds to its health.
struct HealthAttribute {
    DESCRIBED(HealthAttribute)
    FIELD(AttributeSettingId, Sid);
    FIELD(double, HealthPerLevel) = 200; // above the first

    ItemAttribute CalculateItemAttribute(int level) const
    {
        ItemAttribute attribute;
        attribute.Sid = Sid;
        attribute.V = HealthPerLevel * std::max(level - 1, 0);
        return attribute;
    }
};

/// A wall that players can buy: its look, and how it fights.
class WallSkinSetting final : public SettingObject {
    DESCRIBED(WallSkinSetting, SettingObject)
public:
    FIELD(int, SortOrder) = 0;
    FIELD(eng::AssetAddress, m_Template);
    FIELD(eng::AssetAddress, m_FallenTemplate); // behind the screen after a lost battle
    FIELD(eng::AssetAddress, m_WallWeapon);
    FIELD(eng::AssetAddress, m_WallIcon);
    FIELD(eng::AssetAddress, m_WallIconSmall);
    FIELD(ElementSettingId, m_ElementSettingId);
    FIELD(LocalizedTermId, m_WallName);
    FIELD(LocalizedTermId, m_WallDescription);
    FIELD(int, m_WallUnlockLevel) = 0;
    FIELD(WallSkinSettingsId, m_PreviousWall); // must be bought first
    FIELD(std::vector<WallSkillSettingId>, m_SkillSettingIds); // as shown: what opens first stands first
    FIELD(bool, m_DefaultPurchase) = false;
    FIELD(bool, m_DefaultEquip) = false;
    FIELD(InventoryItemCreateData, m_PurchasePrice);
    FIELD(NewNotificationSettingID, m_NewNotificationSettingID);

    // --- in battle
    FIELD(AttributeAgentSetting, AttributeData);
    FIELD(AttributeGroupId, m_SubAttributeGroupId); // of its attacks
    FIELD(std::vector<AttributeSettingId>, m_VisibleAttrs); // on the upgrade screen
    FIELD(std::vector<AttributeSettingId>, m_HideVisibleAttrs); // of these: until the wall attacks by itself
    FIELD(HealthAttribute, m_HealthAttribute);
    FIELD(AttributeUpgradeOverride, AttrUpgrades); // by the wall's level
    FIELD(DamageBonusPerHealth, m_DamageBonusPerHealth);
    FIELD(AttributeSettingId, m_AttackCancelChanceAttrId);
    FIELD(AgentHealing, m_AgentHealing);
    FIELD(AttributeSettingId, m_DealBackBuffChanceAttrId);
    FIELD(BuffSetup, m_DealBackBuffSetup);
    FIELD(AttributeSettingId, m_SpawnTrapCountAttrId);
    FIELD(UnitSettingId, m_SpawnTrapId);

    ItemAttribute GetHealthAttribute(int wallLevel) const
    {
        return m_HealthAttribute.CalculateItemAttribute(wallLevel);
    }
};

class WallSkinSettingCollection final : public SettingsCollection<WallSkinSetting> {
    DESCRIBED(WallSkinSettingCollection, SettingsCollection<WallSkinSetting>)
public:
    /// All that players may own, in their order: who has bought one that is missing stands behind another.
    FIELD(std::vector<WallSkinSettingsId>, m_WallSkinSettingsId);
};

} // namespace Corvane
