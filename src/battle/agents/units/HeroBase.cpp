/*
 * Turns the body each frame, and starts the draw once the next attack is no farther off than
 * m_DrawTime. OnUpdateInternal picks the target; TurnTo and Draw set timers that later frames use
 * up; ShowShot ends the draw. m_IsDrawn joins them: while it is set, no other target is chosen
 * here.
 */
#include "battle/agents/units/HeroBase.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

void HeroBase::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    UnitBase::Spawn(spawnIndex, place, owner);
    m_IsDrawn = false;
    m_TurnTime = 0;
    if (m_Visual)
        m_Visual->setRotation({1, 0, 0, 0});
    if (m_InHand)
        m_InHand->setActive(false);
}

void HeroBase::OnUpdateInternal(float time)
{
    constexpr float Patience = 0.3f; // seconds that it holds a drawn shot whose target has gone
    Turn(time);
    m_DrawnFor += time;
    // With a draw time of 0.3 it lets go after 0.6 seconds, and may choose afresh in the same
    // frame.
    if (m_IsDrawn && m_DrawnFor > m_DrawTime + Patience)
        m_IsDrawn = false;
    if (m_IsDrawn || m_DrawTime <= 0 || Cadence().SecondsToAttack() > m_DrawTime)
        return;
    if (const EnemyBase* target
        = AttackActionAgent().Attacks().ChooseTarget(UnitSetting().AttackActionId, GetPosition())) {
        TurnTo(target->GetPosition() - GetPosition());
        Draw(Cadence().SecondsToAttack());
    }
}

void HeroBase::Draw(float seconds)
{
    constexpr float Fastest = 0.08f; // of a shot that nobody saw coming
    m_IsDrawn = true;
    m_DrawnFor = 0;
    if (m_InHand)
        m_InHand->setActive(true);
    if (!m_AnimatorController)
        return;
    // The animation is hurried to loose in time: 0.15 seconds left of a 0.3 draw give speed 2, and
    // Draw(0) is held to 0.3 / 0.08 = 3.75.
    m_AnimatorController->SetBaseSpeed(EnemyAnimatorSpeedMultiplier::Attack,
        m_DrawTime > 0 ? m_DrawTime / std::clamp(seconds, Fastest, m_DrawTime) : 1);
    m_AnimatorController->Play(m_AttackAnimation, {}, AnimatorController::IfPlaying::Restart);
}

void HeroBase::ShowShot()
{
    const ProjectileAttackActionSetting& setting
        = AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
    if (m_FireFrom && m_Visual)
        Effects().Spawn(setting.MuzzleFlashParticle, m_FireFrom->position(), m_Visual->rotation());
    if (!m_IsDrawn)
        Draw(0);
    m_IsDrawn = false;
    if (m_InHand)
        m_InHand->setActive(false);
}

void HeroBase::TurnTo(eng::Vec3 direction)
{
    direction.y = 0;
    m_WantedRotation = eng::look(direction);
    m_TurnTime = m_RotationDuration;
}

void HeroBase::Turn(float time)
{
    if (m_TurnTime <= 0 || !m_Visual)
        return;
    // The share is of the time still left, so the speed stays even: with 0.2 left a frame of 0.05
    // turns a quarter, the next one a third of the rest.
    m_Visual->setRotation(
        glm::slerp(m_Visual->rotation(), m_WantedRotation, std::min(time / m_TurnTime, 1.f)));
    m_TurnTime -= time;
}

} // namespace Corvane
