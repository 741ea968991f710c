#include "battle/agents/units/Hero.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "engine/motion/Tweens.h"

namespace Corvane {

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
    if (m_Visual)
        eng::tween::rotate(
            *m_Visual, eng::toAngles(eng::look(direction)), static_cast<double>(m_RotationDuration));
}

} // namespace Corvane
