#include "abilities/loot/RollTableService.h"

#include "castle/ICastleService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "quests/IUserLevelService.h"

namespace Corvane {

namespace {

const RegisterService<RollTableService> Registered;

} // namespace

RollSetupData RollTableService::CreateRollData(RollSetupData data) const
{
    if (data.PlayerLevel == 0)
        data.PlayerLevel = Service<IUserLevelService>().GetLevel();
    if (data.ProgressLevel == 0)
        data.ProgressLevel = Service<ICastleService>().GetMainCastleProgressionLevel();
    return data;
}

ItemList RollTableService::GetItems(const RollTableSettingId& table, const RollSetupData& data) const
{
    TableRoll roll{CreateRollData(data), Service<IInventoryController>()};
    if (const auto known = m_TablesRollOverride.find(table); known != m_TablesRollOverride.end())
        roll.Weight = known->second;
    ItemList items;
    table->RollItems(roll, items);
    return items;
}

RewardPreview RollTableService::GetRewardPreview(
    const RollTableSettingId& table, const RollSetupData& data) const
{
    return table->GetRewardPreview(CreateRollData(data).ProgressLevel);
}

void RollTableService::RegisterRollOverride(const RollTableSettingId& table, TableRoll::Override rollOverride)
{
    if (!m_TablesRollOverride.try_emplace(table, std::move(rollOverride)).second)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "Table override already exists! This can be huge issue! table:" + table.ToString());
}

} // namespace Corvane
