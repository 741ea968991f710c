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

private:
    bool OnIsTrue() const override;
    void OnGameContexts(IContext& context) override { m_Context = &context; }

    IContext* m_Context = nullptr;
};

} // namespace Corvane
