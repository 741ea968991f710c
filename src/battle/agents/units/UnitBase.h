#pragma once

#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/AttackCadence.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/units/SpawnPointData.h"
#include "battle/effects/BattleEffects.h"
#include "cards/BaseUnitSetting.h"
#include "engine/collision/Collider.h"

namespace Corvane {

class AgentService;
class AnimatorController;
class FieldDescription;
class GameplayCommonSetting;
class ICrashService;

/// A hero, weapon or trap of the player on the field. It comes from a pool, and attacks whenever its cooldown
/// is over. What one kind does then stands in the classes that derive from this one.
class UnitBase : public eng::Component,
                 public IEnemyTarget,
                 public IDamageable,
                 private IAttributeAgentDamageListener {
    DESCRIBED(UnitBase, eng::Component)
    FIELD(std::vector<eng::Handle<eng::Collider>>, m_HitColliders); // of traps

public:
    // --- its lives; called by its pool and by the agent service
    virtual void Initialize(const UnitInventoryItem& card, IContext& context);
    virtual void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner);
    void OnUpdate(float time);
    virtual void ResetUnit(); // for a new phase of the run, or when it falls with its wall
    virtual void DeSpawn();
    bool IsReturnToCache() const { return m_IsReturnToCache; }
    int GetCacheKey() const { return m_UnitUid; }

    // --- what it is
    const BaseUnitSetting& UnitSetting() const { return *m_UnitSetting; }
    GameAttackActionAgent& AttackActionAgent() { return m_AttackActionAgent; }
    const GameAttackActionAgent& AttackActionAgent() const { return m_AttackActionAgent; }
    bool IsActive() const { return m_Active; }
    int64_t GetCurrentHealth() const;
    int64_t GetMaxHealth() const;
    int GetWallSpawnIndex() const { return m_WallSpawnIndex; } // its place on the wall; -1: none
    void SetWallSpawnIndex(int index) { m_WallSpawnIndex = index; }
    const AttackFigures& Figures() const { return m_Figures; } // of its main attack
    const AttackCadence& Cadence() const { return m_Cadence; }
    const SpawnPointData& Place() const { return m_Place; }

    void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint) override;
    /// Who stands on the wall with it, or is it himself; may be none.
    virtual AnimatorController* Crew() const { return nullptr; }
    /// So many bonus cards act on it now.
    void BonusesChanged(int itemCount);

    // --- IEnemyTarget
    int GetSpawnIndex() const override { return m_SpawnIndex; }
    bool HitBy(AttackActionInfo& attack) override { return OnHitBy(attack); }
    bool IsValidTarget() const override { return m_Active && OnIsValidTarget(); }
    eng::Vec3 GetPosition() const override { return object().position(); }
    eng::Vec3 GetForward() const override { return object().forward(); }

protected:
    virtual void OnUpdateInternal(float time) { static_cast<void>(time); }
    virtual bool IsReady() const { return true; } // or its next attack waits for it
    /// False when there was nothing to attack. It was due `timeAfterFromCooldown` seconds ago.
    virtual bool OnCooldown(float timeAfterFromCooldown) = 0;
    virtual void Kill() { m_Active = false; }
    virtual bool OnHitBy(AttackActionInfo& attack);
    virtual bool OnIsValidTarget() const { return true; }
    virtual void OnDamageReceived(const ResourceDamage& damage) { static_cast<void>(damage); }
    virtual void UpdateAttributes();

    void BlockCooldownWhileItHits()
    {
        m_Cadence.Block(m_Figures.HitInterval * static_cast<float>(m_Figures.HitCount));
    }
    void SetCollidersActive(bool enable);
    void ReturnToCache(float seconds) { m_ReturnTimer = seconds; } // from now, once it is inactive
    const GameplayCommonSetting& Common() const { return *m_GameplayCommonSetting; }
    const BattleEffects& Effects() const { return m_Effects; }
    FieldDescription& Field() const { return *m_FieldDescription; }
    const AgentService& Agents() const { return *m_Owner; } // once it is spawned

private:
    float CooldownPower() const; // seconds
    void BeginCooldown();
    void DamageReceived(const ResourceDamage& damage) override;

    GameAttackActionAgent m_AttackActionAgent;
    BattleEffects m_Effects;
    const BaseUnitSetting* m_UnitSetting = nullptr;
    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    FieldDescription* m_FieldDescription = nullptr;
    AgentService* m_Owner = nullptr;
    ICrashService* m_CrashService = nullptr;
    SpawnPointData m_Place;
    int m_SpawnIndex = 0;
    int m_UnitUid = -1;
    int m_WallSpawnIndex = -1;
    bool m_Active = false, m_IsReturnToCache = false;
    float m_ReturnTimer = 0; // seconds until it goes back to its pool; 0: it stays

    AttackCadence m_Cadence;
    AttackFigures m_Figures;
    bool m_HasAttacked = false; // in this life; from then on its own cooldown counts
};

} // namespace Corvane
