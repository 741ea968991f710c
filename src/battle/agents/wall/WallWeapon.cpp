/*
 * Fires one attack of the wall on its own cadence, after Initialize has bound it to wall, attack
 * and cooldown. Each update takes over a changed cooldown, aims during the last moments before a
 * shot, then lets the cadence call Shoot. The attack sequence is shared, so the weapon keeps its
 * own target and sets it there before searching and before firing.
 */
#include "battle/agents/wall/WallWeapon.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "castle/wall/WallSkillSetting.h"

namespace Corvane {

void WallWeapon::Initialize(
    IContext& context, GameAttackActionAgent& wall, const WallAttackSetup& setup, AttributeSettingId cooldown)
{
    m_Wall = &wall;
    m_Attack = setup.AttackActionId;
    m_Skill = setup.SkillId;
    m_CooldownAttribute = cooldown;
    m_Effects = BattleEffects(context);
    m_Cadence.Begin(static_cast<float>(wall.GetAgentAttributePower(cooldown)));
}

void WallWeapon::OnUpdate(float time)
{
    const auto cooldown = static_cast<float>(m_Wall->GetAgentAttributePower(m_CooldownAttribute));
    if (cooldown != m_Cadence.Cooldown()) // a card counts at once
        m_Cadence.SetCooldownInProgress(cooldown);
    Aim(time);
    m_Cadence.Advance(time, [this](float overdue) { return Shoot(overdue); });
}

/// So that it points there when the shot leaves.
void WallWeapon::Aim(float time)
{
    constexpr float TimeToTurn = 0.2f; // seconds
    const float left = m_Cadence.SecondsToAttack();
    if (left > TimeToTurn)
        return;
    AttackSequence& attacks = m_Wall->Attacks(); // the wall's other weapons have their own target there
    // The first search after a shot starts with no current target; later frames hand back the one
    // found before.
    attacks.SetCurrentTarget(std::exchange(m_HasChosen, true) ? m_Target.get() : nullptr);
    m_Target = attacks.FindTarget(m_Attack, object().position());
    if (!m_Visual || !m_Target)
        return;
    // Height is dropped, so the visual turns sideways without tilting.
    const eng::Quat there = eng::look((m_Target->GetPosition() - object().position()) * eng::Vec3(1, 0, 1));
    // Each frame covers its share of the time left: in steps of 0.05 s from 0.2 s, that is a
    // quarter, a third, a half, then all of the remaining turn.
    m_Visual->setRotation(glm::slerp(m_Visual->rotation(), there, left > time ? time / left : 1.f));
}

bool WallWeapon::Shoot(float overdue)
{
    AttackData data;
    data.WantedTargetingPosition = object().position();
    data.FirePosition = data.WantedTargetingPosition;
    data.SimulationTime = overdue;
    data.Muzzle = m_FirePosition->position();
    data.KeepsTarget = true;
    // Cleared before the attack is tried, so the next aiming chooses afresh even if this one
    // fails.
    m_HasChosen = false;
    m_Wall->Attacks().SetCurrentTarget(m_Target.get());
    if (!m_Wall->Attacks().Attack(m_Attack, data, *this))
        return false;
    const AttackActionItem& action = *m_Wall->GetActionItem(m_Attack);
    if (action.Setting.UseCooldownAfterHitCount) {
        const AttackFigures figures = m_Wall->GetFigures(action);
        // Holds the cadence while the hits are dealt: 5 hits at 0.2 s block it for 1 s.
        m_Cadence.Block(figures.HitInterval * static_cast<float>(figures.HitCount));
    }
    return true;
}

void WallWeapon::AttackOnTarget(const EnemyBase*)
{
    if (m_AnimatorController)
        m_AnimatorController->Play(m_AttackAnimation, {}, AnimatorController::IfPlaying::Restart);
    m_Effects.Spawn(m_Wall->GetActionItem(m_Attack)->Setting.MuzzleFlashParticle, m_FirePosition->position(),
        object().rotation());
}

} // namespace Corvane
