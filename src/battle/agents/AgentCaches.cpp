/*
 * Fills and hands out the pools of enemies, spawn marks and units for the battle, on top of
 * TemplateCache. InitializeCache has to run first, as the hooks for new copies use the context
 * stored there, and units also the inventory. Loading then goes through FillUp, under the enemy's
 * id, the mark's place in the list or the uid of the unit's card.
 */
#include "battle/agents/AgentCaches.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemySpawnPoint.h"
#include "battle/agents/units/UnitBase.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

void EnemyCache::InitializeCache(IContext& context)
{
    m_Context = &context;
    Initialize("EnemyCache");
}

eng::Task<> EnemyCache::AllocateEnemies(std::vector<EnemySettingId> enemies)
{
    std::vector<eng::Task<>> loads, copies;
    // A count of 0 asks for no copies yet; the second pass asks for them once each of these loads
    // has ended.
    for (const EnemySettingId& enemy : enemies)
        loads.push_back(FillUp(enemy, enemy->Template, 0));
    co_await eng::all(std::move(loads));
    for (const EnemySettingId& enemy : enemies)
        copies.push_back(FillUp(enemy, enemy->Template, enemy->AllocateCount));
    co_await eng::all(std::move(copies));
}

void EnemyCache::OnNewInstance(const EnemySettingId& enemyId, EnemyBase& newInstance)
{
    newInstance.OnNewInstance(enemyId, *m_Context);
}

eng::Task<> EnemySpawnPointCache::AllocateSpawnPoints(std::vector<eng::AssetAddress> templates)
{
    std::vector<eng::Task<>> loads;
    for (size_t i = 0; i < templates.size(); ++i)
        loads.push_back(FillUp(static_cast<int>(i), templates[i], 1));
    return eng::all(std::move(loads));
}

void UnitCache::InitializeCache(IContext& context)
{
    m_Context = &context;
    m_InventoryController = context.Services().Require<IInventoryController>();
    Initialize("UnitCache");
}

UnitSettingId UnitCache::GetUnitSettingId(int unitUid) const
{
    const ItemPointer card = m_InventoryController->GetItem(unitUid);
    if (!card)
        throw eng::Error(
            eng::ErrorKind::InvalidState, "the player has no unit with uid " + std::to_string(unitUid));
    return UnitSettingId(card->GetSettingsID().GetGuid());
}

// The uid is looked up before the pool is asked, so an unknown card throws even here. A template
// that is there already ends the call at once. A CacheAllocationCount of 0 still gives one copy.
eng::Task<> UnitCache::AllocateUnit(int unitUid)
{
    const UnitSettingId unit = GetUnitSettingId(unitUid);
    return HasTemplate(unitUid)
        ? eng::finished()
        : FillUp(unitUid, unit->VisualTemplate, std::max(unit->CacheAllocationCount, 1));
}

void UnitCache::OnNewInstance(const int& unitUid, UnitBase& newInstance)
{
    const ItemPointer card = m_InventoryController->GetItem(unitUid);
    // The cast to a reference throws std::bad_cast if the card isn't a unit's.
    newInstance.Initialize(dynamic_cast<const UnitInventoryItem&>(*card), *m_Context);
}

} // namespace Corvane
