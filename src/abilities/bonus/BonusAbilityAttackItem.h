#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "battle/BattleIds.h"

namespace Corvane {

/// Lets an attack act on the wall at once: mending it, for one.
class BonusAbilityAttackItem final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilityAttackItem, BonusAbilitySetting)
public:
    FIELD(AttackActionSettingId, AttackActionId);

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::AttackItem; }
    ItemAttributes GetShownAttributes(int) const override;
    eng::Task<> UseAbility(IContext& context) const override;
};

} // namespace Corvane
