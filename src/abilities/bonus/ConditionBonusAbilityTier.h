#pragma once

#include "framework/Condition.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"

namespace Corvane {

/// Whether cards have brought a unit to that tier. On a card it also says which tier the card belongs to.
class ConditionBonusAbilityTier final : public Condition {
    DESCRIBED(ConditionBonusAbilityTier, Condition)
public:
    FIELD(int, m_Tier) = 1;
    FIELD(ItemSettingsID, m_Unit); // none: it always holds

private:
    bool OnIsTrue() const override;
    void OnGameContexts(IContext& context) override { m_Context = &context; }

    IContext* m_Context = nullptr;
};

} // namespace Corvane
