#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"

namespace Corvane {

/// Brings a hero, a weapon or traps onto the field.
class BonusAbilitySpawnUnit final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilitySpawnUnit, BonusAbilitySetting)
public:
    FIELD(UnitSettingId, m_Unit);
    FIELD(AttributeSettingId, m_UnitCountAttributeId); // how many come; none: one

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::SpawnUnit; }
    UnitSettingId GetUnit() const override { return m_Unit; }
    std::string GetEffectText(int upgradeTier) const override;
    eng::Task<> UseAbility(IContext& context) const override;
};

} // namespace Corvane
