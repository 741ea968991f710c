#pragma once

#include "abilities/AbilityIds.h"
#include "framework/Condition.h"

namespace Corvane {

/// Whether the run has taken a card. On another card it also says that this one opens it.
class ConditionHasBonusAbilityActive final : public Condition {
    DESCRIBED(ConditionHasBonusAbilityActive, Condition)
public:
    FIELD(BonusAbilitySettingId, m_BonusAbility);
    FIELD(bool, m_Active) = true; // false: it must not have

    bool Holds(const IContext& context) const override;
};

} // namespace Corvane
