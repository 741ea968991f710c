#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "abilities/bonus/BonusAbilitySetting.h"
#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "cards/CardUpgradeSettings.h"

namespace Corvane {

/// A value that a card raises, and how its details tell it.
struct CardAttribute : ItemAttribute {
    DESCRIBED(CardAttribute, ItemAttribute)
    FIELD(bool, ET) = true; // whether its details tell it
    FIELD(LocalizedTermId, Text); // in place of the attribute's own; {0}: the value. Usually none
};

/// Some of a card's bonuses.
struct AttributeBonusProvider {
    DESCRIBED(AttributeBonusProvider)
    FIELD(AttackActionSettingId, m_AttackActionId); // who gets them; none: the card's unit or group
    FIELD(std::vector<CardAttribute>, Attrs);
};

struct BonusAbilityUpgradeTier {
    DESCRIBED(BonusAbilityUpgradeTier)
    FIELD(CardUpgradeCost, m_Cost);
    FIELD(std::vector<AttributeBonusProvider>, m_Providers); // in place of those before
};

/// Makes a unit, an attack or a whole group better.
class BonusAbilityAttributes final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilityAttributes, BonusAbilitySetting)
public:
    FIELD(UnitSettingId, m_Unit); // whom it makes better
    FIELD(AttributeGroupId, m_GroupId); // or all of these
    FIELD(CharacterSettingId, m_Leader); // of that group; only his attacks use the bonuses; none: everybody's
    FIELD(bool, m_AttrLine) = true; // without an m_Description: a line for each value, not one for all
    FIELD(std::vector<AttributeBonusProvider>, m_AttributeBonusProviders);
    FIELD(std::vector<BonusAbilityUpgradeTier>, m_UpgradeTiers); // what it gives once it is improved
    FIELD(std::vector<AttackActionSettingId>, m_ActivationAttackActions); // that the bonuses switch on

    BonusAbilitySettingType GetSettingType() const override
    {
        return BonusAbilitySettingType::AbilityAttribute;
    }
    UnitSettingId GetUnit() const override { return m_Unit; }
    int GetMaxUpgradeTier() const override { return static_cast<int>(m_UpgradeTiers.size()); }
    eng::Task<> UseAbility(IContext& context) const override;

    const std::vector<AttributeBonusProvider>& GetBonusProvidersForTier(int tier) const;
    const eng::Guid& GetOwnerGuid() const { return m_Unit.IsEmpty() ? m_GroupId.Id : m_Unit.GetGuid(); }
    ItemAttributes GetShownAttributes(int upgradeTier) const override;
    const char* GetValueSeparator() const override { return m_AttrLine ? "\n" : " "; }
    std::string GetValueText(const ItemAttribute& value, int upgradeTier) const override;
};

} // namespace Corvane
