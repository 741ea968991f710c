#include "abilities/loot/RollTableService.h"

#include "castle/ICastleService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "quests/IUserLevelService.h"

namespace Corvane {

namespace {

const RegisterService<RollTableService> Registered;

} // namespace

TableRoll RollTableService::CreateRoll(const RollTableSettingId& table, RollSetupData data) const
{
    if (data.PlayerLevel == 0)
        data.PlayerLevel = Service<IUserLevelService>().GetLevel();
    if (data.ProgressLevel == 0)
        data.ProgressLevel = Service<ICastleService>().GetMainCastleProgressionLevel();
    const auto known = m_TablesRollOverride.find(table);
    return {data, Service<IInventoryController>(),
        known == m_TablesRollOverride.end() ? TableRoll::Override() : known->second, table};
}

ItemList RollTableService::GetItems(const RollTableSettingId& table, const RollSetupData& data) const
{
    ItemList items;
    table->RollItems(CreateRoll(table, data), items);
    return items;
}

RewardPreview RollTableService::GetRewardPreview(
    const RollTableSettingId& table, const RollSetupData& data) const
{
    return table->GetRewardPreview(CreateRoll(table, data));
}

void RollTableService::RegisterRollOverride(const RollTableSettingId& table, TableRoll::Override rollOverride)
{
    if (!m_TablesRollOverride.try_emplace(table, std::move(rollOverride)).second)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "Table override already exists! This can be huge issue! table:" + table.ToString());
}

} // namespace Corvane
