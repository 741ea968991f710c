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

    bool Holds(const IContext& context) const override;
};

} // namespace Corvane
