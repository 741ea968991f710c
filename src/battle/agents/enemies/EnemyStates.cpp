/*
 * Holds what enemies do in each state: walk to the wall, strike it or a trap, wait, slide after a
 * push, and die. Every Update here looks for death before anything else. A switch exits the old
 * state and enters the new one at once, so the old one must do nothing more after it. The two
 * functions at the end choose the states an enemy gets, and the others ask Has before they switch
 * to one that may be absent.
 */
#include "battle/agents/enemies/EnemyStates.h"

#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "engine/data/Random.h"

namespace Corvane {

using eng::Vec3;

bool EnemyActiveState::IsInterrupted()
{
    if (m_Enemy.ShouldBeDead()) {
        m_Enemy.States().Switch(EnemyStateKind::Dead);
        return true;
    }
    // Without the question to Has, an enemy that can't be pushed would log an error and skip its
    // own work whenever a push is waiting.
    if (m_Enemy.BuffBehaviour().HasKnockbackStep() && m_Enemy.States().Has(EnemyStateKind::Knockback)) {
        m_Enemy.States().Switch(EnemyStateKind::Knockback);
        return true;
    }
    return false;
}

bool EnemyActiveState::IsCarriedAway()
{
    // The move is applied first, so it counts even when the enemy stays in its state: still near
    // enough to attack, or unable to walk.
    if (!m_Enemy.ApplyMoveRequest() || m_Enemy.IsInDistanceToAttack()
        || !m_Enemy.States().Has(EnemyStateKind::Walk))
        return false;
    m_Enemy.States().Switch(EnemyStateKind::Walk);
    return true;
}

// --- walking

void EnemyStateWalk::Enter()
{
    m_Enemy.Play(m_Enemy.EnemySetting().WalkAnimation);
}

void EnemyStateWalk::Update(float time)
{
    // A frozen enemy stops here, so a move request waits until it thaws; death and pushes still
    // get through.
    if (IsInterrupted() || m_Enemy.MoveSpeedMultiplier() <= 0)
        return;
    m_Enemy.ApplyMoveRequest();
    if (m_Enemy.HasTrapToAttack() && m_Enemy.States().Has(EnemyStateKind::AttackTrap)) {
        m_Enemy.States().Switch(EnemyStateKind::AttackTrap);
        return;
    }
    if (m_Enemy.IsInDistanceToLostShield()) {
        m_Enemy.Play(m_Enemy.EnemySetting().ChargeAnimation);
        m_Enemy.OnShieldLostByDistance();
    }
    // The distance is asked after the move request, so an enemy that was just shifted is judged by
    // its new place.
    if (!m_Enemy.IsInDistanceToAttack()) {
        m_Enemy.Move(time);
        return;
    }
    m_Enemy.OnReachedAttackDistance();
    m_Enemy.States().Switch(EnemyStateKind::AttackWall);
}

// --- attacking

void EnemyStateAttack::Enter()
{
    m_WaitingForAnim = false; // an attack that was interrupted never lands
    // Without this the cooldown runs on from the last visit, so leaving and coming back doesn't
    // earn an early blow.
    if (m_Setup.ResetCooldownOnEnter)
        m_CooldownTimer = m_Setup.InitialCooldown;
    if (!m_Setup.PlayIdleAnimOnEnter)
        return;
    if (AnimatorController* animator = m_Enemy.AnimatorController())
        animator->ResetTrigger(m_Enemy.EnemySetting().WalkAnimation.Animation);
    m_Enemy.Play(m_Enemy.EnemySetting().IdleAnimation, {}, AnimatorController::IfPlaying::Restart);
}

void EnemyStateAttack::AdvanceAttack(float time)
{
    const float step = time * m_Enemy.MoveSpeedMultiplier();
    m_CooldownTimer -= step;
    if (m_CooldownTimer < 0 && !m_WaitingForAnim) { // a slow blow lands before the next begins
        const BaseEnemySetting& setting = m_Enemy.EnemySetting();
        m_Enemy.Play(setting.AttackAnimation, ValueHolder::RandomVariant(setting.AttackVariants));
        m_WaitingForAnim = true;
        m_AttackAnimationTimer = m_Setup.AttackAnimationTime;
        // Added, not set, so the overshoot isn't lost. With a cooldown of 1.4 and no offset, a
        // timer at -0.02 becomes 1.38, and blows keep their rhythm at any frame rate.
        m_CooldownTimer += m_Setup.CooldownTimeAttributeValue;
        const eng::Vec2 offset = m_Setup.CooldownOffsetRange;
        if (offset != eng::Vec2(0))
            m_CooldownTimer += eng::sharedRandom().range(offset.x, offset.y);
    }
    if (!m_WaitingForAnim)
        return;
    m_AttackAnimationTimer -= step;
    if (m_AttackAnimationTimer >= 0)
        return;
    m_WaitingForAnim = false;
    Strike();
    // Comes last, as the switch exits this state. The blow has landed by then.
    if (m_Setup.DespawnAfterAttack)
        m_Enemy.States().Switch(EnemyStateKind::SelfDespawn);
}

EnemyStateAttackWall::EnemyStateAttackWall(EnemyBase& enemy, const Setup& setup)
    : EnemyStateAttack(enemy, EnemyStateKind::AttackWall, setup)
{
    // With a blow of 1.5 seconds and a cooldown of 1, each round leaves the timer another 0.5
    // below 0, so the next blow begins in the update after the hit.
    if (setup.AttackAnimationTime > setup.CooldownTimeAttributeValue)
        eng::logError(
            enemy.Id().ToString() + " strikes without a pause: its blow takes longer than its cooldown",
            &enemy);
}

void EnemyStateAttackWall::Enter()
{
    if (m_Setup.AlignToWall)
        m_Enemy.object().setForward({0, 0, -1});
    EnemyStateAttack::Enter();
}

void EnemyStateAttackWall::Update(float time)
{
    if (!IsInterrupted() && !IsCarriedAway())
        AdvanceAttack(time);
}

void EnemyStateStand::Update(float)
{
    if (!IsInterrupted())
        IsCarriedAway();
}

void EnemyStateAttackTrap::Update(float time)
{
    if (IsInterrupted())
        return;
    // The request is only looked at here; walking applies it, and comes back if a trap still
    // blocks the way.
    if (m_Enemy.HasMoveRequest() || !m_Enemy.HasTrapToAttack())
        m_Enemy.States().Switch(EnemyStateKind::Walk);
    else
        AdvanceAttack(time);
}

// --- waiting

void EnemyStateWait::Enter()
{
    m_Timer = 0;
    if (EnemyGameplayBar* bar = m_Enemy.DefenseBar()) {
        bar->SetProgress(0);
        bar->MakeVisible();
    }
    m_Enemy.Play(m_Enemy.EnemySetting().IdleAnimation);
}

void EnemyStateWait::Update(float time)
{
    if (m_Enemy.ShouldBeDead()) {
        m_Enemy.States().Switch(EnemyStateKind::Dead);
        return;
    }
    // A move shifts the enemy but doesn't end its wait. Pushes aren't looked at in this state.
    m_Enemy.ApplyMoveRequest();
    m_Timer += time * m_Enemy.MoveSpeedMultiplier();
    if (EnemyGameplayBar* bar = m_Enemy.DefenseBar())
        bar->SetProgress(m_Timer / m_WaitDuration);
    // What follows depends on the order in which the states were added, not on a kind named here.
    if (m_Timer > m_WaitDuration)
        m_Enemy.States().Next();
}

void EnemyStateWait::Exit()
{
    if (EnemyGameplayBar* bar = m_Enemy.DefenseBar())
        bar->MakeInvisible();
}

// --- being pushed

void EnemyStateKnockback::Enter()
{
    m_Enemy.BuffBehaviour().KnockbackBegin();
}

void EnemyStateKnockback::Update(float time)
{
    constexpr float Duration = 0.2f; // seconds, also for a frozen enemy
    if (m_Enemy.ShouldBeDead()) {
        m_Enemy.States().Switch(EnemyStateKind::Dead);
        return;
    }
    // A further push during the slide starts a new one from where the enemy is now, with the full
    // duration. After 0.05 of 0.2 seconds it has gone a quarter of the way.
    if (const std::optional<Vec3> step = m_Enemy.BuffBehaviour().TakeKnockbackStep()) {
        m_StartPosition = m_Enemy.GetPosition();
        m_TargetPosition = m_Enemy.EndOfMove(m_StartPosition + *step);
        m_ElapsedTime = 0;
    }
    m_ElapsedTime += time;
    if (m_ElapsedTime < Duration) {
        m_Enemy.object().setPosition(eng::mix(m_StartPosition, m_TargetPosition, m_ElapsedTime / Duration));
        return;
    }
    m_Enemy.MoveToPosition(m_TargetPosition);
    // Walking sorts out the rest: an enemy still near enough goes on to attack from there.
    m_Enemy.States().Switch(EnemyStateKind::Walk);
}

// --- the end

void EnemyStateDead::Enter()
{
    // Undoes any slowing, so that what the animator plays from here on runs at normal speed.
    if (AnimatorController* animator = m_Enemy.AnimatorController())
        animator->SetSpeedMultiplier(1);
    m_Enemy.OnDead();
}

// --- who has which

void AddMeleeStates(EnemyStateMachine& states, EnemyBase& enemy, const EnemyStateAttack::Setup& attackTrap,
    const EnemyStateAttack::Setup& attackWall)
{
    // Must be added first, as each life begins with the first state.
    states.Add<EnemyStateWalk>(enemy);
    states.Add<EnemyStateKnockback>(enemy);
    states.Add<EnemyStateAttackTrap>(enemy, attackTrap);
    states.Add<EnemyStateAttackWall>(enemy, attackWall);
    // Only the setup for the wall adds this state, so a trap setup that despawns needs a wall
    // setup that does too.
    if (attackWall.DespawnAfterAttack)
        states.Add<EnemyStateSelfDespawn>(enemy);
    states.Add<EnemyStateDead>(enemy);
}

void AddRangedStates(EnemyStateMachine& states, EnemyBase& enemy, const EnemyStateAttack::Setup& attackWall)
{
    // Without an AttackTrap state, walking passes over traps. SelfDespawn is absent too, so the
    // setup given here must not ask to despawn after an attack.
    states.Add<EnemyStateWalk>(enemy);
    states.Add<EnemyStateKnockback>(enemy);
    states.Add<EnemyStateAttackWall>(enemy, attackWall);
    states.Add<EnemyStateDead>(enemy);
}

} // namespace Corvane
