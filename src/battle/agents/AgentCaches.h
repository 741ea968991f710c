#pragma once

#include "battle/BattleIds.h"
#include "battle/pools/TemplateCache.h"
#include "cards/CardIds.h"

namespace Corvane {

class EnemyBase;
class EnemySpawnPoint;
class IContext;
class IInventoryController;
class UnitBase;

class EnemyCache final : public TemplateCache<EnemySettingId, EnemyBase> {
public:
    void InitializeCache(IContext& context);
    /// All templates first, as a battle hangs on the order in which copies are made: whom one blast hits are
    /// struck in it. Otherwise it would go another way whenever something else had loaded a model before.
    eng::Task<> AllocateEnemies(std::vector<EnemySettingId> enemies);

private:
    void OnNewInstance(const EnemySettingId& enemyId, EnemyBase& newInstance) override;
    IContext* m_Context = nullptr;
};

/// Marks by their place in the stage's list.
class EnemySpawnPointCache final : public TemplateCache<int, EnemySpawnPoint> {
public:
    void InitializeCache() { Initialize("EnemySpawnPointCache"); }
    eng::Task<> AllocateSpawnPoints(std::vector<eng::AssetAddress> templates);

private:
    void OnNewInstance(const int&, EnemySpawnPoint&) override { }
};

/// Units by the uid of their card.
class UnitCache final : public TemplateCache<int, UnitBase> {
public:
    void InitializeCache(IContext& context);
    eng::Task<> AllocateUnit(int unitUid);
    UnitSettingId GetUnitSettingId(int unitUid) const; // throws for a card that the player hasn't

private:
    void OnNewInstance(const int& unitUid, UnitBase& newInstance) override;
    IContext* m_Context = nullptr;
    IInventoryController* m_InventoryController = nullptr;
};

} // namespace Corvane
