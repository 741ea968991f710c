#pragma once

#include "abilities/attributes/ElementSetting.h"
#include "abilities/attributes/ItemAttribute.h"
#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "inventory/ItemSettings.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

namespace Corvane {

/// The animations of a character at one weapon.
struct AnimSetLL {
    DESCRIBED(AnimSetLL)
    FIELD(eng::AssetAddress, Idle);
    FIELD(eng::AssetAddress, Fire);
};

/// Somebody whom the player can be.
class CharacterSetting final : public ItemSettings, public IItemDescription {
    DESCRIBED(CharacterSetting, ItemSettings)
public:
    FIELD(int, SortIndex) = 0;
    FIELD(LocalizedTermId, m_Description);
    FIELD(LocalizedTermId, m_TooltipDescription); // without one it tells who he is, and what he does
    FIELD(eng::AssetAddress, m_MainSprite);
    FIELD(ElementSettingId, m_ElementSettingId);
    FIELD(eng::AssetAddress,
        m_AnimatedIconTemplate); // with a corner of the world around, alive; none: m_MainSprite
    FIELD(bool, m_Locked) = false;
    FIELD(bool, m_DefaultEquiped) = false; // in a new game
    FIELD(ShopProductSettingsId, m_ProductSettingsId);
    FIELD(PlayerIconSettingId, m_PremiumIcon); // that its owner gets; may be none
    FIELD(eng::AssetAddress, m_Template);
    FIELD(std::string, m_DefaultIdleAnimName);
    FIELD(std::string, m_DefaultFireAnimName);
    FIELD(std::vector<AnimSetLL>, m_AnimsPerWeapon);
    FIELD(LocalizedTermId, m_OverridedPowerDescription);
    FIELD(AttributeSettingId, m_CharacterPowerAttr);
    FIELD(BasicAttributeProviderSetting, m_AttributeProviderSetting);
    FIELD(NewNotificationSettingID, m_NewNotificationSettingID);
    FIELD(AttackFeatureSettingId, m_AF);

    int Category() const override { return ItemCategory::Character; }
    bool IsStackable() const override { return true; }
    std::string GetDescription() const override;
    std::string GetSkillDescription() const; // what he does for all on the wall

    double GetCharacterPower() const // -1 without the attribute
    {
        for (const ItemAttribute& attribute : m_AttributeProviderSetting.Attributes)
            if (attribute.Sid == m_CharacterPowerAttr)
                return attribute.V;
        return -1;
    }
};

class CharacterSettingCollection final : public SettingsCollection<CharacterSetting> {
    DESCRIBED(CharacterSettingCollection, SettingsCollection<CharacterSetting>)
public:
    FIELD(LocalizedTermId, m_LockedMessage);
    FIELD(CharacterSettingId, m_DefaultCharacterSettingsID);
    FIELD(ScenerySettingId, m_CharacterScenerySettingId);
    FIELD(ScenerySettingId, m_PlayerCharacterScenerySettingId);
};

} // namespace Corvane
