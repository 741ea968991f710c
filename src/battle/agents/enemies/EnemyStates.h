#pragma once

#include "battle/agents/enemies/EnemyBase.h"
#include "framework/BaseState.h"

namespace Corvane {

class FieldDescription;

/// What an enemy does just now. The times of its own doings run as fast as the enemy moves: slower when it is
/// slowed, not at all when it is frozen.
class EnemyState : public BaseState {
public:
    explicit EnemyState(EnemyBase& enemy)
        : m_Enemy(enemy)
    {
    }

protected:
    /// True when it has left this state: to die, or because it was pushed.
    bool IsInterrupted();

    EnemyBase& m_Enemy;
};

class EnemyStateWalk : public EnemyState {
public:
    using EnemyState::EnemyState;
    void Enter(const DependencyLocator& dataDelivery) override;
    void Update(float time) override;
    void Exit() override { m_Enemy.MoveStopped(); }
};

/// Strikes again and again: the animation begins, and a moment later the hit lands.
class EnemyStateAttack : public EnemyState {
public:
    struct Setup { // seconds
        float InitialCooldown = 0;
        float CooldownTimeAttributeValue = 0; // from one attack to the next
        eng::Vec2 CooldownOffsetRange{0}; // added by chance
        float AttackAnimationTime = 0; // until the hit lands
        bool DespawnAfterAttack = false;
        bool ResetCooldownOnEnter = false;
        bool PlayIdleAnimOnEnter = true;
    };
    EnemyStateAttack(EnemyBase& enemy, const Setup& setup);
    void Start(const DependencyLocator& dataDelivery) override;
    void Enter(const DependencyLocator& dataDelivery) override;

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
    using EnemyStateAttack::EnemyStateAttack;
    void Enter(const DependencyLocator& dataDelivery) override;
    void Update(float time) override;

private:
    void Strike() override { m_Enemy.Attack(); }
};

/// Strikes the trap that blocks the way.
class EnemyStateAttackTrap final : public EnemyStateAttack {
public:
    using EnemyStateAttack::EnemyStateAttack;
    void Update(float time) override;

private:
    void Strike() override { m_Enemy.AttackTrap(); }
};

/// Waits for a while, with a bar that fills.
class EnemyStateWait final : public EnemyState {
public:
    EnemyStateWait(EnemyBase& enemy, float waitDuration)
        : EnemyState(enemy)
        , m_WaitDuration(waitDuration)
    {
    }
    void Enter(const DependencyLocator& dataDelivery) override;
    void Update(float time) override;
    void Exit() override;

private:
    float m_WaitDuration;
    float m_Timer = 0;
};

class EnemyStateKnockback final : public EnemyState {
public:
    using EnemyState::EnemyState;
    eng::Task<> OnInitialize(IContext& context) override;
    void Enter(const DependencyLocator& dataDelivery) override;
    void Update(float time) override;
    void Exit() override { m_Enemy.BuffBehaviour().KnockbackEnd(); }

private:
    FieldDescription* m_FieldDescription = nullptr;
    float m_ElapsedTime = 0;
    eng::Vec3 m_StartPosition{0}, m_TargetPosition{0};
};

class EnemyStateDead final : public EnemyState {
public:
    using EnemyState::EnemyState;
    void Enter(const DependencyLocator& dataDelivery) override;
};

class EnemyStateSelfDespawn final : public EnemyState {
public:
    using EnemyState::EnemyState;
    void Enter(const DependencyLocator&) override { m_Enemy.SelfDespawn(); }
};

} // namespace Corvane
