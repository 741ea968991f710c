/*
 * Brings the player's units into the battle: SpawnUnit looks up the card, and the method for its
 * type loads the unit through AgentService and then places it. The loads are tied to the cancel
 * source of the present run, so GameplayEnd stops those still under way. Initialize comes first;
 * SetPositions supplies the places of heroes and main weapon, and PrepareGameplay readies trap
 * grid and effects before SpawnUnit is used. Positions are read after the load, so a unit lands
 * where its place is by then.
 */
#include "battle/run/spawning/UnitSpawnService.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/units/UnitBase.h"
#include "engine/data/Random.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

void UnitSpawnService::Initialize(IContext& context)
{
    m_Context = &context;
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_AgentService = context.Services().Require<AgentService>();
}

void UnitSpawnService::SetPositions(
    eng::Object& mainWeapon, std::vector<eng::Handle<SupportUnitPosition>> heroes)
{
    m_MainWeaponRoot = &mainWeapon;
    m_SupportUnitPositions = std::move(heroes);
    // Places that remain keep their marks; new ones start out free.
    m_IsPositionTaken.resize(m_SupportUnitPositions.size(), false);
    m_AgentService->UpdateUnitPositions(m_SupportUnitPositions);
    if (m_MainWeaponUnit)
        m_MainWeaponUnit->object().setPosition(mainWeapon.position());
}

void UnitSpawnService::PrepareGameplay(eng::Int4 trapsArea)
{
    // Ends an earlier run that may still be open, so its loads and its marks don't reach into the
    // new one.
    GameplayEnd();
    m_TrapGrid.Clear(trapsArea);
    m_Effects = BattleEffects(*m_Context);
}

void UnitSpawnService::GameplayEnd()
{
    // A fresh source takes over before the old one is cancelled, so loads of the next run get a
    // token that is still valid.
    std::exchange(m_Run, {}).cancel();
    m_MainWeaponUnit = nullptr;
    m_IsPositionTaken.assign(m_IsPositionTaken.size(), false);
    m_Traps.clear();
}

eng::Task<bool> UnitSpawnService::SpawnUnit(UnitSettingId unitSettingId, AttributeSettingId trapCount)
{
    const ItemPointer card = m_InventoryController->GetFirstItemByID(ItemSettingsID(unitSettingId.GetGuid()));
    if (!card) {
        eng::logError("The player has no card of " + unitSettingId.ToString(), this);
        co_return false;
    }
    const int uid = card->ItemUID();
    m_Effects.Play(unitSettingId->SpawnSound);
    if (unitSettingId->m_CardType == UnitCardType::Weapon)
        co_return co_await SpawnMainUnit(uid);
    if (unitSettingId->m_CardType == UnitCardType::Trap)
        co_return co_await SpawnTraps(uid, unitSettingId, trapCount);
    // SpawnHero searches without a lower bound, so a free place has to be certain before it is
    // called.
    if (unitSettingId->m_CardType != UnitCardType::Hero || GetHeroAvailableSlotCount() == 0)
        co_return false;
    co_return co_await SpawnHero(uid);
}

eng::Task<bool> UnitSpawnService::SpawnHero(int uid)
{
    // Kept here because GameplayEnd replaces m_Run while the load waits.
    const eng::CancelToken run = m_Run.token();
    size_t place = m_IsPositionTaken.size() - 1;
    // With three places of which the last is taken, this stops at index 1.
    while (m_IsPositionTaken[place])
        --place;
    m_IsPositionTaken[place] = true; // before it has loaded: another one may come meanwhile
    try {
        co_await eng::attach(m_AgentService->AllocateUnit(uid), run);
    } catch (...) {
        // After a cancel the mark is left alone: GameplayEnd clears them all, and the place may
        // already belong to a hero of the next run.
        if (!run.isCancelled())
            m_IsPositionTaken[place] = false;
        throw;
    }
    const SpawnPointData position = m_SupportUnitPositions[place]->GetSpawnPointData();
    // If no unit came, the place is free again.
    m_IsPositionTaken[place] = m_AgentService->SpawnUnit(uid, static_cast<int>(place), position) != nullptr;
    co_return m_IsPositionTaken[place];
}

/// A unit stands on each square of a trap.
eng::Task<bool> UnitSpawnService::SpawnTraps(
    int uid, UnitSettingId unitSettingId, AttributeSettingId trapCount)
{
    co_await eng::attach(m_AgentService->AllocateUnit(uid), m_Run.token());
    // Done after the load, so that squares of traps destroyed during the wait can be used as well.
    std::erase_if(m_Traps, [this](const Trap& trap) {
        if (!trap.Unit) // destroyed meanwhile
            m_TrapGrid.Free(trap.Cell);
        return !trap.Unit;
    });
    const AttributeSettingId& size
        = m_Context->Settings().Require<GameplayCommonSetting>()->TrapBlockSizeAttributeId;
    TrapGrid::Wish wish{.Boundary = unitSettingId->SpawningBoundary};
    if (!trapCount.IsEmpty())
        wish.Count = m_AgentService->ResolveUnitAttribute(uid, trapCount);
    // Place finds nothing for a block size below 1.
    wish.BlockSize = std::max(m_AgentService->ResolveUnitAttribute(uid, size), 1);
    wish.SpaceAround = unitSettingId->SpawnSpaceAround;
    const std::vector<eng::Int2> cells = m_TrapGrid.Place(wish, eng::sharedRandom());
    for (const eng::Int2 cell : cells) {
        constexpr int NotOnTheWall = -1;
        SpawnPointData place{.Position = m_Grid.GetCellCentre(cell)};
        place.TargetingAngle = {0, 360};
        // If no unit came, the empty handle counts as a destroyed trap, and its square is freed
        // when traps are next spawned.
        m_Traps.push_back({m_AgentService->SpawnUnit(uid, NotOnTheWall, place), cell});
    }
    // One trap that found room is enough for success, even if more were wished for.
    co_return !cells.empty();
}

eng::Task<bool> UnitSpawnService::SpawnMainUnit(int mainUnitUid)
{
    co_await eng::attach(m_AgentService->AllocateUnit(mainUnitUid), m_Run.token());
    constexpr int NoPlaceForHeroes = -1;
    const SpawnPointData place{.Position = m_MainWeaponRoot->position(),
        .Rotation = m_MainWeaponRoot->rotation(),
        .TargetingAngle = {0, 360}};
    m_MainWeaponUnit = m_AgentService->SpawnUnit(mainUnitUid, NoPlaceForHeroes, place);
    co_return GetMainWeapon() != nullptr;
}

} // namespace Corvane
