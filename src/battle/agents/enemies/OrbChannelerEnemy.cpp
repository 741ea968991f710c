/*
 * Keeps an enemy at its place around an orb, joined to it by a beam, and holds it still while the
 * orb fires. The orb calls SetData once after Spawn and StartAttack for each shot. Every update
 * then advances that attack, turns the body and sets the beam anew, in this order, so that the
 * beam follows the attack's latest time. The beam's emitter is loaded once for the instance and
 * reused in its later lives.
 */
#include "battle/agents/enemies/OrbChannelerEnemy.h"

#include "battle/agents/enemies/EnemyStates.h"
#include "battle/agents/enemies/SpecialEnemySettings.h"
#include "battle/effects/BeamEmitter.h"
#include "battle/pools/PreloadedAttacks.h"
#include "engine/data/Random.h"

namespace Corvane {

void OrbChannelerEnemy::OnNewInstance(const EnemySettingId& enemyId, IContext& context)
{
    EnemyBase::OnNewInstance(enemyId, context);
    const auto* setting = eng::as<const OrbChannelerEnemySetting>(&EnemySetting());
    if (!setting)
        throw eng::Error(eng::ErrorKind::InvalidData,
            "an orb channeler needs an OrbChannelerEnemySetting: " + enemyId.ToString());
    const bool useLow = IsSlowDevice(context) && !setting->m_BeamEmitterTemplateLow.isEmpty();
    // Nobody waits for the load, so the enemy may already walk without a beam. UpdateBeam does
    // nothing until the emitter is there.
    eng::detach(LoadBeam(useLow ? setting->m_BeamEmitterTemplateLow : setting->m_BeamEmitterTemplate));
}

eng::Task<> OrbChannelerEnemy::LoadBeam(eng::AssetAddress address)
{
    m_BeamTemplate = eng::load<BeamEmitter>(address, eng::life(*this));
    const eng::Asset<BeamEmitter> loaded = m_BeamTemplate;
    co_await loaded; // ends with this enemy
    m_BeamEmitter = &eng::copy(*loaded, m_BeamRoot.get());
    m_BeamEmitter->SetEnable(false);
}

void OrbChannelerEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    EnemyBase::Spawn(worldPosition, owner, spawnIndex);
    // The instance is reused, so the last life's attack and orb must go before UpdateBeam, which
    // then hides the beam. SetData has to come after Spawn, or its orb would be lost here.
    m_AttackRequest.reset();
    m_Orb = nullptr;
    UpdateBeam();
}

void OrbChannelerEnemy::SetData(eng::Object& orb, float distanceToAttack)
{
    m_Orb = &orb;
    m_DistanceToAttack = distanceToAttack;
}

void OrbChannelerEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    states.Add<EnemyStateWalk>(*this);
    states.Add<EnemyStateKnockback>(*this);
    states.Add<EnemyStateStand>(*this);
    states.Add<EnemyStateDead>(*this);
}

void OrbChannelerEnemy::OnMove(float time)
{
    if (!m_AttackRequest)
        EnemyBase::OnMove(time);
}

void OrbChannelerEnemy::StartAttack(float hideBeamDelay, float attackEndDelay)
{
    // A new request replaces a running one and starts at time 0. With delays of 1 and 4 the beam
    // is hidden from second 1 and the enemy is free to walk from second 4.
    m_AttackRequest
        = AttackInfo{eng::sharedRandom().range(m_AttackAnimDelayRange.x, m_AttackAnimDelayRange.y),
            hideBeamDelay, attackEndDelay};
}

void OrbChannelerEnemy::OnUpdateInternal(float time)
{
    constexpr float TurnTime = 0.2f; // seconds for most of the way
    if (m_AttackRequest)
        AdvanceAttack(time);
    if (m_Orb && IsInDistanceToAttack()) {
        // Without the height the body turns but doesn't tilt.
        const eng::Vec3 toOrb = (m_Orb->position() - GetPosition()) * eng::Vec3(1, 0, 1);
        // An update of 0.02 s covers a tenth of the angle that is left. The limit of 1 keeps a
        // long one from turning too far.
        object().setRotation(
            glm::slerp(object().rotation(), eng::look(toOrb), std::min(time / TurnTime, 1.f)));
    } else {
        object().setForward({0, 0, -1}); // at once: it walks where it looks
    }
    UpdateBeam();
}

void OrbChannelerEnemy::AdvanceAttack(float time)
{
    AttackInfo& attack = *m_AttackRequest;
    attack.Time += time;
    if (!attack.HasStruck && attack.Time >= attack.AttackAnimDelay) {
        attack.HasStruck = true;
        Play(EnemySetting().AttackAnimation);
    }
    if (attack.Time < attack.AttackEndDelay)
        return;
    m_AttackRequest.reset();
    // One that has reached its place goes on standing, the others take up their walk again.
    Play(IsInDistanceToAttack() ? EnemySetting().IdleAnimation : EnemySetting().WalkAnimation);
}

void OrbChannelerEnemy::UpdateBeam()
{
    if (!m_BeamEmitter)
        return;
    // Once hidden, the beam stays so until AdvanceAttack drops the request at its end.
    const bool isShown = m_Orb && !IsDeadOrInCache()
        && (!m_AttackRequest || m_AttackRequest->Time < m_AttackRequest->HideBeamDelay);
    m_BeamEmitter->SetEnable(isShown);
    if (isShown)
        m_BeamEmitter->SetBeam(m_BeamRoot->position(), m_Orb->position());
}

void OrbChannelerEnemy::OnDead()
{
    EnemyBase::OnDead();
    UpdateBeam();
}

} // namespace Corvane
