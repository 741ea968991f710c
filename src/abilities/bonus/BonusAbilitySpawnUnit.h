#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"

namespace Corvane {

/// Brings a hero or a weapon onto the wall.
class BonusAbilitySpawnUnit final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilitySpawnUnit, BonusAbilitySetting)
public:
    FIELD(UnitSettingId, m_Unit);

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::SpawnUnit; }
    UnitSettingId GetUnit() const override { return m_Unit; }
    eng::Task<> UseAbility(IContext& context) const override;
};

} // namespace Corvane
