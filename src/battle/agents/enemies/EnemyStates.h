#pragma once

#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemyStateMachine.h"

namespace Corvane {

/// The times of an enemy's own doings run as fast as it moves: slower when it is slowed, not at all when it
/// is frozen.
class EnemyActiveState : public EnemyState {
protected:
    using EnemyState::EnemyState;
    /// True when it has left this state: to die, or because it was pushed.
    bool IsInterrupted();
    /// True when somebody has moved it away from the wall, and it walks again.
    bool IsCarriedAway();
};

class EnemyStateWalk : public EnemyActiveState {
public:
    explicit EnemyStateWalk(EnemyBase& enemy)
        : EnemyActiveState(enemy, EnemyStateKind::Walk)
    {
    }
    void Enter() override;
    void Update(float time) override;
    void Exit() override { m_Enemy.MoveStopped(); }
};

/// Strikes again and again: the animation begins, and a moment later the hit lands.
class EnemyStateAttack : public EnemyActiveState {
public:
    struct Setup { // seconds
        float InitialCooldown = 0;
        float CooldownTimeAttributeValue = 0; // from one attack to the next
        eng::Vec2 CooldownOffsetRange{0}; // added by chance
        float AttackAnimationTime = 0; // until the hit lands
        bool AlignToWall = false; // for those that come from any side
        bool DespawnAfterAttack = false;
        bool ResetCooldownOnEnter = false;
        bool PlayIdleAnimOnEnter = true;
    };
    EnemyStateAttack(EnemyBase& enemy, EnemyStateKind kind, const Setup& setup)
        : EnemyActiveState(enemy, kind)
        , m_Setup(setup)
    {
    }
    void Start() override { m_CooldownTimer = m_Setup.InitialCooldown; }
    void Enter() override;

protected:
    void AdvanceAttack(float time);
    virtual void Strike() = 0;

    Setup m_Setup;

private:
    float m_CooldownTimer = 0, m_AttackAnimationTimer = 0;
    bool m_WaitingForAnim = false;
};

class EnemyStateAttackWall final : public EnemyStateAttack {
public:
    EnemyStateAttackWall(EnemyBase& enemy, const Setup& setup);
    void Enter() override;
    void Update(float time) override;

private:
    void Strike() override { m_Enemy.Attack(); }
};

/// Strikes the trap that blocks the way.
class EnemyStateAttackTrap final : public EnemyStateAttack {
public:
    EnemyStateAttackTrap(EnemyBase& enemy, const Setup& setup)
        : EnemyStateAttack(enemy, EnemyStateKind::AttackTrap, setup)
    {
    }
    void Update(float time) override;

private:
    void Strike() override { m_Enemy.AttackTrap(); }
};

/// Waits for a while, with a bar that fills.
class EnemyStateWait final : public EnemyState {
public:
    EnemyStateWait(EnemyBase& enemy, float waitDuration)
        : EnemyState(enemy, EnemyStateKind::Wait)
        , m_WaitDuration(waitDuration)
    {
    }
    void Enter() override;
    void Update(float time) override;
    void Exit() override;

private:
    float m_WaitDuration;
    float m_Timer = 0;
};

/// Stands before the wall. What it does there is up to its kind.
class EnemyStateStand final : public EnemyActiveState {
public:
    explicit EnemyStateStand(EnemyBase& enemy)
        : EnemyActiveState(enemy, EnemyStateKind::AttackWall)
    {
    }
    void Enter() override { m_Enemy.Play(m_Enemy.EnemySetting().IdleAnimation); }
    void Update(float time) override;
};

class EnemyStateKnockback final : public EnemyState {
public:
    explicit EnemyStateKnockback(EnemyBase& enemy)
        : EnemyState(enemy, EnemyStateKind::Knockback)
    {
    }
    void Enter() override;
    void Update(float time) override;
    void Exit() override { m_Enemy.BuffBehaviour().KnockbackEnd(); }

private:
    float m_ElapsedTime = 0;
    eng::Vec3 m_StartPosition{0}, m_TargetPosition{0};
};

class EnemyStateDead final : public EnemyState {
public:
    explicit EnemyStateDead(EnemyBase& enemy)
        : EnemyState(enemy, EnemyStateKind::Dead)
    {
    }
    void Enter() override;
};

class EnemyStateSelfDespawn final : public EnemyState {
public:
    explicit EnemyStateSelfDespawn(EnemyBase& enemy)
        : EnemyState(enemy, EnemyStateKind::SelfDespawn)
    {
    }
    void Enter() override { m_Enemy.SelfDespawn(); }
};

constexpr float TrapAnimationTime = 1.3f; // seconds until a blow against a trap lands

/// All states of those who come to the wall: they can be pushed, and strike the traps that block their way.
void AddMeleeStates(EnemyStateMachine& states, EnemyBase& enemy, const EnemyStateAttack::Setup& attackTrap,
    const EnemyStateAttack::Setup& attackWall);
/// Of those who strike from afar. By design traps don't stop them.
void AddRangedStates(EnemyStateMachine& states, EnemyBase& enemy, const EnemyStateAttack::Setup& attackWall);

} // namespace Corvane
