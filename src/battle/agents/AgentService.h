#pragma once

#include "abilities/AbilityIds.h"
#include "battle/agents/AgentCaches.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/enemies/EnemySpacing.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"

namespace Corvane {

class FieldDescription;
class IFakeEnemyTarget;
class ParticleManager;
class ProjectileManager;
class SupportUnitPosition;
class WallDefendedBase;
struct SpawnPointData;

/// Everybody on the battlefield. The run spawns and moves them through it; it tells of their deaths.
class AgentService final : public IInitializeWithContext {
public:
    AgentService();
    void Initialize(IContext& context) override;

    // --- a run, from its preparation to its end
    void PrepareGameplay(); // the field must be initialised
    void GameplayEnd();
    void ClearEnemies(); // with their pool
    void ResetEnemiesOnly(); // back to their pool, without a word
    enum class NextPhase { Floor, Revive }; // a revive leaves the enemies on the field
    void ResetGameplay(NextPhase phase);

    // --- loading; all that a kind needs: itself, its shots and effects, and whom it brings with it
    eng::Task<> PrepareForSpawn(
        std::vector<EnemySettingId> uniqueEnemies, std::vector<eng::AssetAddress> spawnPoints = {});
    eng::Task<> AllocateEnemy(EnemySettingId enemyId); // one that comes unforeseen
    eng::Task<> AllocateUnit(int unitUid);

    // --- coming
    enum class Death { Counts, IsSilent };
    EnemyBase* SpawnEnemy(const EnemySettingId& enemyId, eng::Vec3 position,
        Death death = Death::Counts); // none: never allocated, or it has failed
    /// On that place of the wall; -1 for traps.
    UnitBase* SpawnUnit(int unitUid, int wallPositionIndex, const SpawnPointData& place);

    /// The kinds of marks are shown by turns; there must be one.
    EnemySpawnPoint& ShowEnemySpawnPoint(eng::Vec3 worldPosition, int spawnPointCount);
    void HideEnemySpawnPoint(EnemySpawnPoint& spawnPoint);
    /// When the wall has moved: everybody back to his place on it.
    void UpdateUnitPositions(std::span<const eng::Handle<SupportUnitPosition>> positions);

    /// One frame of the battle, after that of the projectiles.
    void OnUpdate(float deltaTime);

    // --- who is there
    using Enemies = std::vector<eng::Handle<EnemyBase>>;
    using Units = std::vector<eng::Handle<UnitBase>>;
    const Enemies& ActiveEnemies() const { return m_ActiveEnemies; } // also those that are dying
    const Enemies& ActiveBosses() const { return m_ActiveBosses; } // those of them who live
    const Units& SpawnedUnits() const { return m_SpawnedUnits; }
    bool AreAllEnemiesDead() const;
    bool IsBossFalling() const; // beaten, but one still sees him
    bool IsUnitSpawned(const UnitSettingId& unit) const;
    std::vector<UnitSettingId> GetSpawnedHeroes() const;
    std::vector<std::string> GetNamesOfSpawnedUnits() const; // for analytics: the weapon, then the heroes
    /// A figure of a unit that needn't be on the field, as a whole number.
    int ResolveUnitAttribute(int unitUid, const AttributeSettingId& attribute);

    void Register(IAgentLifeWidget* widget); // none when it goes
    void AddFakeEnemyTarget(IFakeEnemyTarget& target); // the newest counts, as long as it stands
    void RemoveFakeEnemyTarget(IFakeEnemyTarget& target);
    void WallMoved(eng::Vec3 wallPosition);

    // --- called by enemies and units
    void AgentDied(EnemyBase& enemy, int lastAttackActionGroupId, bool lastAttackManual);
    void ReturnAgent(EnemyBase& enemy);
    void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit);
    void EnemyHindered(const eng::Guid& owner, const eng::Guid& cause) const;
    void UnitBonusChanged(UnitBase& unit, int bonus);
    void ShotAimed(bool atSomebody) const;
    void ShotByCrew() const;

    eng::Notice<const EnemyBase&> EnemyFell; // one whose death counts

private:
    void UpdateEnemies(float deltaTime);
    void RemoveFailed(EnemyBase& enemy); // and report the present exception
    void UpdateUnits(float deltaTime);
    void UpdateBossHealthBar(IAgentLifeWidget::Hide hide);
    void SpawnEnemies(const EnemyBase& deadEnemy, const EnemySettingId& enemyId, int count);
    IFakeEnemyTarget* FakeEnemyTarget() const; // may be none
    void TellFakeEnemyTarget();

    IContext* m_Context = nullptr;
    FieldDescription* m_FieldDescription = nullptr;
    const WallDefendedBase* m_Wall = nullptr; // from the first run on
    ProjectileManager* m_ProjectileManager = nullptr;
    ParticleManager* m_ParticleManager = nullptr;
    std::vector<IBattleListener*> m_Listeners;
    eng::Subscription m_StageHealed; // of the wall, during a run
    EnemyCache m_EnemyCache;
    UnitCache m_UnitCache;
    EnemySpawnPointCache m_EnemySpawnPointCache;
    Enemies m_ActiveEnemies, m_ActiveBosses; // in the order in which they came
    EnemySpacing m_EnemySpacing;
    Units m_SpawnedUnits;
    std::vector<eng::Handle<EnemySpawnPoint>> m_EnemySpawnPointsInArena;
    int m_EnemySpawnPointIndex = 0; // how many were shown
    int m_SpawnIndex = 0; // the last one given, to enemies and units alike
    std::vector<IFakeEnemyTarget*> m_FakeEnemyTargets; // the newest last
    IAgentLifeWidget* m_AgentLifeWidget = nullptr;
};

} // namespace Corvane
