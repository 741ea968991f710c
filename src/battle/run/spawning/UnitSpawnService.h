#pragma once

#include "abilities/AbilityIds.h"
#include "battle/agents/units/SupportUnitPosition.h"
#include "battle/effects/BattleEffects.h"
#include "battle/run/spawning/SpawnGrid.h"
#include "battle/run/spawning/TrapGrid.h"
#include "cards/CardIds.h"
#include "core/Lifecycle.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

class AgentService;
class IInventoryController;
class UnitBase;

/// Puts the player's weapon and heroes on the wall, and traps in front of it.
class UnitSpawnService final : public eng::Component, public IInitializeWithContext {
    DESCRIBED(UnitSpawnService, eng::Component)
    FIELD(SpawnGrid, m_Grid); // of traps

public:
    void Initialize(IContext& context) override;
    /// Of the arena that was loaded; whoever is there already moves to them. Heroes take the last place
    /// first.
    void SetPositions(eng::Object& mainWeapon, std::vector<eng::Handle<SupportUnitPosition>> heroes);
    void PrepareGameplay(eng::Int4 trapsArea);
    void GameplayEnd(); // whoever still loads doesn't come any more

    /// A weapon, a hero, or as many traps as that figure of theirs tells; without one it's one trap. False
    /// when there is no place, or the player hasn't the card.
    eng::Task<bool> SpawnUnit(UnitSettingId unitSettingId, AttributeSettingId trapCount = {});
    eng::Task<bool> SpawnMainUnit(int mainUnitUid);

    UnitBase* GetMainWeapon() const { return m_MainWeaponUnit.get(); } // none before it stands there
    int GetHeroAvailableSlotCount() const
    {
        return static_cast<int>(std::ranges::count(m_IsPositionTaken, false));
    }

private:
    eng::Task<bool> SpawnHero(int uid); // there must be a place
    eng::Task<bool> SpawnTraps(int uid, UnitSettingId unitSettingId, AttributeSettingId trapCount);

    IContext* m_Context = nullptr;
    IInventoryController* m_InventoryController = nullptr;
    AgentService* m_AgentService = nullptr;
    BattleEffects m_Effects;
    eng::Handle<eng::Object> m_MainWeaponRoot;
    std::vector<eng::Handle<SupportUnitPosition>> m_SupportUnitPositions;
    eng::Handle<UnitBase> m_MainWeaponUnit;
    std::vector<bool> m_IsPositionTaken; // of those before
    struct Trap {
        eng::Handle<UnitBase> Unit;
        eng::Int2 Cell;
    };
    std::vector<Trap> m_Traps;
    TrapGrid m_TrapGrid;
    eng::CancelSource m_Run; // ends the loads of a run that is over
};

} // namespace Corvane
