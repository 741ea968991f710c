#include "battle/agents/units/Hero.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

void Hero::OnUpdateInternal(float time)
{
    if (m_TurnTime <= 0 || !m_Visual)
        return;
    const float share = std::min(time / m_TurnTime, 1.f);
    m_Visual->setRotation(glm::slerp(m_Visual->rotation(), m_WantedRotation, share));
    m_TurnTime -= time;
}

bool Hero::OnCooldown(float timeAfterFromCooldown)
{
    const AttackActionSettingId& attack = UnitSetting().AttackActionId;
    AttackData data;
    data.WantedTargetingPosition = data.FirePosition = GetPosition();
    data.SimulationTime = timeAfterFromCooldown;
    if (!AttackActionAgent().Attacks().Attack(attack, data, *this))
        return false;
    if (AttackActionAgent().GetActionItem(attack)->Setting.UseCooldownAfterHitCount)
        BlockCooldown(m_HitInterval * static_cast<float>(m_HitCount));
    return true;
}

void Hero::AttackOnTarget(const EnemyBase* target)
{
    const ProjectileAttackActionSetting& setting
        = AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
    if (m_FireFrom && m_Visual)
        Effects().Spawn(setting.MuzzleFlashParticle, m_FireFrom->position(), m_Visual->rotation());
    eng::Vec3 direction(0, 0, 1);
    if (target) {
        direction = target->GetPosition() - GetPosition();
        direction.y = 0;
        if (m_AnimatorController)
            m_AnimatorController->Play(m_AttackAnimation, {}, AnimatorController::IfPlaying::Restart);
    }
    m_WantedRotation = eng::look(direction);
    m_TurnTime = m_RotationDuration;
}

} // namespace Corvane
