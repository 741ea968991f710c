#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/loot/TableRoll.h"
#include "framework/UsesContext.h"

#include <unordered_map>

namespace Corvane {

/// Rolls the game's loot. It grants nothing: callers do that with what comes out.
class RollTableService final : public UsesContext {
public:
    ItemList GetItems(const RollTableSettingId& table, const RollSetupData& data = {}) const;
    /// What the table can give, for those who are about to open it.
    RewardPreview GetRewardPreview(const RollTableSettingId& table, const RollSetupData& data = {}) const;

    /// From now on the override decides on each item's weight in that table. A second one for a table throws.
    void RegisterRollOverride(const RollTableSettingId& table, TableRoll::Override rollOverride);
    void UnRegisterRollOverride(const RollTableSettingId& table) { m_TablesRollOverride.erase(table); }

private:
    TableRoll CreateRoll(const RollTableSettingId& table, RollSetupData data) const;

    std::unordered_map<RollTableSettingId, TableRoll::Override> m_TablesRollOverride;
};

} // namespace Corvane
