#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"

namespace Corvane {

/// Brings a hero or a weapon onto the wall, or traps in front of it.
class BonusAbilitySpawnUnit final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilitySpawnUnit, BonusAbilitySetting)
public:
    FIELD(UnitSettingId, m_Unit); // who joins the battle
    FIELD(AttributeSettingId, m_UnitCountAttributeId); // how many traps; none: one

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::SpawnUnit; }
    UnitSettingId GetUnit() const override { return m_Unit; }
    eng::Task<> UseAbility(IContext& context) const override;
};

} // namespace Corvane
