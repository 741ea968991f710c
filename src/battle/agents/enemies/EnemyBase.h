#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/BuffParticles.h"
#include "battle/agents/enemies/EnemyBars.h"
#include "battle/agents/enemies/EnemyBuffBehaviour.h"
#include "battle/agents/enemies/EnemyStateMachine.h"
#include "battle/effects/BattleEffects.h"
#include "engine/collision/Collider.h"

#include <optional>

namespace Corvane {

class AgentHitEffect;
class AgentService;
class EnemyGameplayBar;
class FieldDescription;
class GameplayCommonSetting;
class IEnemyAbility;
class UnitBase;
class WallDefendedBase;

/// An enemy on the field. It comes from a pool, walks to the wall, attacks it, dies and goes back. What one
/// kind does differently stands in the classes that derive from this one.
class EnemyBase : public eng::Component, public IEnemyTarget, private IAttributeAgentDamageListener {
    DESCRIBED(EnemyBase, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_Visual);
    FIELD(eng::Handle<Corvane::AnimatorController>, m_AnimatorController);
    FIELD(eng::Handle<EnemyGameplayBar>, m_HealthBar);
    FIELD(eng::Handle<EnemyGameplayBar>, m_DefenseBar);
    FIELD(std::vector<eng::Handle<eng::Collider>>, m_HitColliders);
    FIELD(float, m_DeadAnimationTime) = 1.2f; // seconds that it lies there, at least
    FIELD(eng::Handle<eng::Object>, m_AttackPoint); // where its hits are seen; may be none
    FIELD(eng::Handle<AgentHitEffect>, m_AgentHitEffect);
    FIELD(eng::Handle<eng::Object>, m_DeadParticlePosAndScale); // may be none, as the next
    FIELD(eng::Handle<eng::Object>, m_BuffParticlePosAndScale);

public:
    EnemyBase();
    ~EnemyBase() override;

    // --- its lives; called by its pool and by the agent service
    virtual void OnNewInstance(const EnemySettingId& enemyId, IContext& context);
    virtual void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex);
    void OnUpdate(float time);
    void Despawn(); // back to its pool; a second time does nothing
    virtual void WallMoved(eng::Vec3 wallPosition);
    void ResetBuffStateForRevive();

    // --- what it is
    const EnemySettingId& Id() const { return m_Id; }
    const BaseEnemySetting& EnemySetting() const { return *m_EnemySetting; }
    GameAttackActionAgent& AttackActionAgent() { return m_AttackActionAgent; }
    EnemyBuffBehaviour& BuffBehaviour() { return m_EnemyBuffBehaviour; }
    Corvane::AnimatorController* AnimatorController() const { return m_AnimatorController.get(); }
    EnemyGameplayBar* DefenseBar() const { return m_DefenseBar.get(); }
    bool IsDeadOrInCache() const { return m_SpawnState != SpawnState::Spawned || m_ShouldBeDead; }
    bool HasFallen() const { return m_SpawnState != SpawnState::Spawned; } // and everybody has heard it
    bool ShouldBeDead() const { return m_ShouldBeDead; }
    int64_t GetCurrentHealth() const;
    int64_t GetMaxHealth() const;
    int64_t GetCurrentDefense() const;
    int64_t GetMaxDefense() const;
    bool ShouldRegisterDeath = true;
    IFakeEnemyTarget* FakeTarget = nullptr; // shooting enemies aim at it instead of the wall

    // --- IEnemyTarget
    int GetSpawnIndex() const override { return m_SpawnIndex; }
    bool HitBy(AttackActionInfo& attack) override;
    bool IsValidTarget() const override { return !IsDeadOrInCache(); }
    eng::Vec3 GetPosition() const override { return object().position(); }
    eng::Vec3 GetForward() const override { return object().forward(); }
    eng::Vec3 GetVelocity() const override;
    double GetProjectileBreakerPower() const override { return m_ProjectileBreaker; }
    bool HasDefense() const override { return m_HasDefense; }
    void MoveAgent(eng::Vec3 newPosition) override { m_MoveRequest = {newPosition, false}; }
    void PullAgent(eng::Vec3 newPosition) override
    {
        if (!m_MoveRequest || m_MoveRequest->IsPull)
            m_MoveRequest = {EndOfMove(newPosition), true};
    }
    /// Where it comes to stand when shots push or pull it: on the field, and not in the wall, whose parapet
    /// would hide it.
    eng::Vec3 EndOfMove(eng::Vec3 to) const;
    eng::Vec3 TeleportToWall(float distance); // tells where it will stand

    // --- where players see it: a little beside its place, when others stand there too
    eng::Vec3 Aside() const { return m_Aside; }
    void StepAside(eng::Vec3 aside);
    float BodyRadius() const { return m_BodyRadius; } // of what one sees; 0 before its first frame

    // --- how others choose it as their target
    float TargetingCooldown() const { return m_TargetingCooldown; } // above 0: somebody shoots at it
    float DeathCooldown() const { return m_DeathCooldown; } // above 0: what flies towards it will kill it
    float TargetingDistanceBonus() const { return m_TargetingDistanceBonus; }
    void SetTargetCooldown();
    bool WillBeDeadAfterAttack(const AttackActionInfo& attack) const;
    void MarkAsDoomed(); // others look for another target for a moment

    // --- helpers among the enemies
    bool CanBeHealed() const;
    bool CanDefenseBeRecharged() const;

    // --- traps in its way: it attacks the one that it met last, then those that still hold it
    void BeginAttackTrap(UnitBase& trap);
    void ClearTrapToAttack(const UnitBase& trap);
    bool HasTrapToAttack() const { return TrapToAttack() != nullptr; }
    void AttackTrap();

    // --- for its states
    EnemyStateMachine& States() { return m_States; }
    void Move(float time) { OnMove(time); }
    void MoveStopped() { m_IsMoving = false; }
    virtual void MoveToPosition(eng::Vec3 position);
    bool ApplyMoveRequest(); // false: there is none
    bool HasMoveRequest() const { return m_MoveRequest.has_value(); }
    bool IsInDistanceToAttack() const;
    bool IsInDistanceToLostShield() const;
    void OnShieldLostByDistance();
    virtual void OnReachedAttackDistance() { }
    virtual void Attack();
    virtual void OnDead();
    virtual void SelfDespawn() { m_SpawnState = SpawnState::Dead; }
    void Play(const EnemyAnimation& animation, const ValueHolder& values = {},
        AnimatorController::IfPlaying ifPlaying = AnimatorController::IfPlaying::Leave);
    float MoveSpeedMultiplier() const { return m_MoveSpeedMultiplier; } // 0 while it is frozen
    /// Of its movement and all its timers. None: the normal one.
    void SetMoveSpeedMultiplier(std::optional<float> multiplier);
    void SetBuffParticles(const ParticleSettingId& particle, bool activate);
    AgentHitEffect* HitEffect() const { return m_AgentHitEffect.get(); } // may be none
    void HinderedBy(const eng::Guid& owner, const eng::Guid& cause) const;
    const GameplayCommonSetting& Common() const { return *m_GameplayCommonSetting; }

    /// A boss's bar takes the place of the own one until the next spawn.
    void RegisterHealthBar(IEnemyHealth* bar);

protected:
    enum class SpawnState { InCache, Spawned, Dead };

    virtual void CreateEnemyStates(EnemyStateMachine& states) = 0;
    virtual void OnMove(float time);
    virtual void OnUpdateInternal(float time) { static_cast<void>(time); }
    virtual void OnUpdateDead(float time) { static_cast<void>(time); } // while it lies there
    virtual void OnLostDefense() { }
    virtual void OnHit(bool successfulAttack) { static_cast<void>(successfulAttack); }
    virtual void OnDamageReceived() { } // it lives on

    void AttackPlayerDefendedBase(float damageMultiplier = 1);
    /// Lets one of its own attacks act on a fellow: heal it, or hurt it.
    void ActOn(EnemyBase& fellow, const AttackActionSettingId& action);
    struct Fellows {
        std::array<EnemyBase*, 64> Found;
        size_t Count = 0;
        EnemyBase* const* begin() const { return Found.data(); }
        EnemyBase* const* end() const { return Found.data() + Count; }
    };
    /// The living around it, without itself. By design one with several colliders comes as often.
    Fellows FindFellows(float radius) const;
    /// Heals those around it who need that. False: nobody did.
    template <class Needs> bool HealFellows(float radius, const Needs& needsIt)
    {
        bool anyHealed = false;
        for (EnemyBase* fellow : FindFellows(radius)) {
            if (!needsIt(*fellow))
                continue;
            ActOn(*fellow, m_EnemySetting->HealAttackActionId);
            anyHealed = true;
        }
        return anyHealed;
    }
    eng::Vec3 AttackPosition() const { return m_AttackPoint ? m_AttackPoint->position() : GetPosition(); }
    void LostDefense();
    void RegisterSelfKill(); // for kinds that end themselves
    void ForgetAttacker() { m_LastAttackActionGroupId = 0, m_LastAttackManual = false; } // it ends by itself
    void DespawnDelayed(float seconds);
    void SetCollidersActive(bool enable);
    const EnemyBars& Bars() const { return m_Bars; }
    void ShowDeed(EnemyDeed deed) const { ShowDeed(deed, GetPosition()); }
    void ShowDeed(EnemyDeed deed, eng::Vec3 position) const;
    float AttributePower(const AttributeSettingId& attribute) const;
    float ItemPower(const AttackActionSettingId& action, const AttributeSettingId& figure) const;
    float CooldownPower() const;
    bool IsMoving() const { return m_IsMoving; }
    float DestinationZ() const { return m_DestinationZ; } // where the wall begins
    const BattleEffects& Effects() const { return m_Effects; }
    AgentService& Owner() const { return *m_AgentOwner; }
    WallDefendedBase& Wall() const { return *m_WallDefendedBase; }
    const FieldDescription& Field() const { return *m_FieldDescription; }

    SpawnState m_SpawnState = SpawnState::InCache;
    float m_MovementSpeed = 1; // units a second
    float m_DistanceToAttack = 0;
    float m_NormalSpeedMultiplier = 1; // when nothing slows it

private:
    void DamageReceived(const ResourceDamage& damage) override;
    void ShowBars();
    void BeginStates();
    void UpdateDestinationToAttack();
    UnitBase* TrapToAttack() const; // may be none
    eng::Vec3 ClampPositionToWall(eng::Vec3 position, float wallZ) const;
    Particle* SpawnAt(
        const ParticleSettingId& particle, const eng::Object* posAndScale, eng::Vec3 otherwise) const;
    eng::Vec3 GetBodyCentre() const;
    float FindBodyRadius() const;

    EnemySettingId m_Id;
    const BaseEnemySetting* m_EnemySetting = nullptr;
    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    GameAttackActionAgent m_AttackActionAgent;
    EnemyBuffBehaviour m_EnemyBuffBehaviour{*this};
    BuffParticles m_BuffParticles;
    BattleEffects m_Effects;
    FlyOverSettingId m_ShieldHitFlyOver;
    WallDefendedBase* m_WallDefendedBase = nullptr;
    AgentService* m_AgentOwner = nullptr;
    EnemyStateMachine m_States;
    std::vector<IEnemyAbility*> m_Abilities; // on its object
    FieldDescription* m_FieldDescription = nullptr;
    std::vector<eng::Handle<UnitBase>> m_TrapsInWay;
    EnemyBars m_Bars;

    int m_SpawnIndex = 0;
    bool m_StartsNextFrame = false;
    float m_DespawnTimer = 0; // seconds until it leaves the field
    struct MoveRequest {
        eng::Vec3 To;
        bool IsPull;
    };
    std::optional<MoveRequest> m_MoveRequest;
    eng::Vec3 m_Aside{0};
    float m_BodyRadius = 0;
    float m_DestinationZ = 0; // where the wall begins
    float m_DistanceToLostShield = 0;
    float m_MoveSpeedMultiplier = 1;
    bool m_IsMoving = false;
    bool m_HasDefense = false;
    bool m_ShouldBeDead = false; // its next state update lets it die
    float m_TargetingCooldown = 0, m_DeathCooldown = 0; // seconds
    float m_TargetingDistanceBonus = 0, m_ProjectileBreaker = 0;
    float m_AttackSpeed = 0;
    int m_LastAttackActionGroupId = 0;
    bool m_LastAttackManual = false;
    eng::Guid m_LastKillingAttributeId;
};

} // namespace Corvane
